/*
 * Opens the game controllers through SDL and sets their motors; Play does nothing while SDL's
 * joystick part isn't running.
 */
#include "engine/rumble.h"

#include <SDL2/SDL.h>

#include <vector>

#include "engine/log.h"
#include "engine/math.h"

namespace Engine::Rumble {

static std::vector<SDL_Joystick*> controllers;

// They come and go while the game runs.
static void FindControllers() {
  std::erase_if(controllers, [](SDL_Joystick* known) {
    const bool isGone = !SDL_JoystickGetAttached(known);
    if (isGone) SDL_JoystickClose(known);
    return isGone;
  });
  // Only a controller without an open instance is opened, so one that stays plugged in isn't
  // listed again at the next Play.
  for (int i = 0; i < SDL_NumJoysticks(); ++i)
    if (!SDL_JoystickFromInstanceID(SDL_JoystickGetDeviceInstanceID(i)))
      if (SDL_Joystick* found = SDL_JoystickOpen(i)) controllers.push_back(found);
}

void Open() {
  if (SDL_WasInit(SDL_INIT_JOYSTICK)) return;
  if (SDL_InitSubSystem(SDL_INIT_JOYSTICK) != 0) Log::Warning("Game controllers can't be used: {}", SDL_GetError());
}

void Play(float deep, float fine, float seconds) {
  if (!SDL_WasInit(SDL_INIT_JOYSTICK)) return;
  FindControllers();
  // SDL wants 16 bits: 0.5 becomes 32767. Clamping first keeps larger values from wrapping round
  // in the cast.
  const auto strength = [](float part) { return static_cast<Uint16>(Clamp01(part) * 0xffff); };
  for (SDL_Joystick* controller : controllers)  // some have no motors
    SDL_JoystickRumble(controller, strength(deep), strength(fine), static_cast<Uint32>(seconds * 1000));
}

}  // namespace Engine::Rumble
