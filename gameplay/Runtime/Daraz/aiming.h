// A finger on the room: it aims while a hero waits, and fires abilities while one flies.
#pragma once

#include "commons/talvero.h"
#include "engine/data/assets.h"
#include "engine/event.h"
#include "engine/input.h"

namespace Talvero::Ottrel::Gameplay {

// The area of the screen that belongs to the room. Each event has one listener.
class InputHandler : public Component {
 public:
  Event<const Pointer&> PointerDown, PointerUp, PointerExit, Drag;

  void OnPointerDown(const Pointer& pointer) override { PointerDown.Raise(pointer); }
  void OnPointerUp(const Pointer& pointer) override { PointerUp.Raise(pointer); }
  void OnPointerDrag(const Pointer& pointer) override { Drag.Raise(pointer); }
  void OnPointerExit(const Pointer& pointer) override { PointerExit.Raise(pointer); }
  DESCRIBE(InputHandler, (Component))
};

// News of what the player does with the launcher.
struct HeroThrown {
  std::string Hero;
};
struct ThrowPulled {  // the same throw
  bool FromLeft = false;
};
struct AimGivenUp {};

struct IDarazShootController {
  virtual void Shoot(Vec2 aim) = 0;
};

}  // namespace Talvero::Ottrel::Gameplay
