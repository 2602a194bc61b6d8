#include "engine/window.h"

#include <GLES3/gl3.h>
#include <SDL2/SDL.h>
#include <SDL2/SDL_image.h>
#include <pthread.h>
#include <sys/prctl.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <csignal>
#include <thread>
#include <vector>

#include "engine/application.h"
#include "engine/data/files.h"
#include "engine/input.h"
#include "engine/log.h"
#include "engine/sound/audio.h"

namespace Engine::Window {

static SDL_Window* window = nullptr;
static SDL_GLContext context = nullptr;
static Vec2 size{1280, 720};
static bool shown = false, paused = false;
static bool uncovered = false;  // the desktop has lost what was drawn: also a paused game draws it again
static int frameRate = 60;
static float refreshRate = 0;  // wanted of the screen

static void Check(bool fine, const char* what) {
  if (!fine) throw std::runtime_error(fmt::format("{}: {}", what, SDL_GetError()));
}

static void ReadSize() {
  int width, height;
  SDL_GL_GetDrawableSize(window, &width, &height);
  size = {width, height};
}

static void Open() {
  if (!SDL_WasInit(SDL_INIT_VIDEO)) {
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");  // a finger is told as a finger only
    Check(SDL_InitSubSystem(SDL_INIT_VIDEO) == 0, "The screen can't be used");
    if (std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen" && !std::getenv("SDL_VIDEODRIVER")) {
      throw std::runtime_error("There is no screen to open a window on.");
    }
  }
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
  const Uint32 look = shown ? SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI : SDL_WINDOW_HIDDEN;
  window = SDL_CreateWindow("Drenwick!", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, int(size.x), int(size.y),
                            SDL_WINDOW_OPENGL | look);
  Check(window, "No window can be opened");
  if (!context) context = SDL_GL_CreateContext(window);
  Check(context && SDL_GL_MakeCurrent(window, context) == 0, "OpenGL ES 3 can't be used");
}

static void SetIcon() {
  SDL_Surface* icon = IMG_Load((Files::Content() / Application::Icon).c_str());
  SDL_SetWindowIcon(window, icon);
  SDL_FreeSurface(icon);
}

// Whether the window, with its frame, leaves room for the desktop's panels.
static bool Fits() {
  SDL_Rect room;
  int top = 0, left = 0, bottom = 0, right = 0;
  SDL_GetWindowBordersSize(window, &top, &left, &bottom, &right);
  return SDL_GetDisplayUsableBounds(SDL_GetWindowDisplayIndex(window), &room) != 0 ||
         (size.x + left + right <= room.w && size.y + top + bottom <= room.h);
}

// Every frame stays on the screen for the same number of its refreshes: a fast one shows 72 rather than 60 unevenly.
static void FollowScreen() {
  SDL_DisplayMode mode{};
  SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(window), &mode);
  SDL_GL_SetSwapInterval(std::max(1, int(float(mode.refresh_rate) / frameRate + 0.4f)));
}

void Show() {
  shown = true;
  Open();
  SDL_SetWindowMinimumSize(window, 480, 270);
  SetIcon();
  if (!Fits()) SDL_MaximizeWindow(window);
  FollowScreen();
  ReadSize();
}

bool IsShown() { return shown; }
bool IsPaused() { return paused; }
Vec2 Size() { return size; }

void SetSize(Vec2 pixels) {
  size = pixels;
  if (shown) {
    SDL_SetWindowSize(window, int(size.x), int(size.y));
  } else if (window) {  // a hidden one never changes its size, so another one takes over its drawing
    SDL_Window* old = window;
    Open();
    SDL_DestroyWindow(old);
  }
}

void StartDrawing() {
  if (!window) Open();
}

bool HasGraphicsCard() {
  if (!context) return true;  // and nothing is drawn
  static const bool has = [] {
    const std::string_view name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    for (const std::string_view software : {"llvmpipe", "softpipe", "SwiftShader", "Software Rasterizer"})
      if (name.find(software) != name.npos) return false;
    return true;
  }();
  return has;
}

void SetFrameRate(int framesPerSecond) {
  frameRate = std::max(framesPerSecond, 1);
  if (shown) FollowScreen();
}

void Present() {
  SDL_GL_SwapWindow(window);
  if (!shown) return glFinish();  // a hidden window makes no frame wait, so they would pile up
  // A screen that doesn't make us wait would have the game run hot. None does when the processor draws.
  using Clock = std::chrono::steady_clock;
  static Clock::time_point last;
  const std::chrono::duration<double> wanted(1.0 / frameRate);
  if (Clock::now() - last < wanted * (HasGraphicsCard() ? 0.6 : 1)) {
    std::this_thread::sleep_until(last + std::chrono::duration_cast<Clock::duration>(wanted));
  }
  last = Clock::now();
}

// The screen's own mode, or the one beside it that refreshes as wanted.
static Uint32 FullScreen() {
  SDL_DisplayMode own{}, fitting{};
  const int screen = SDL_GetWindowDisplayIndex(window);
  SDL_GetDesktopDisplayMode(screen, &own);
  SDL_DisplayMode wanted = own;
  wanted.refresh_rate = int(std::lround(refreshRate));
  const bool isThere = refreshRate > 0 && SDL_GetClosestDisplayMode(screen, &wanted, &fitting) && fitting.w == own.w &&
                       fitting.h == own.h && SDL_SetWindowDisplayMode(window, &fitting) == 0;
  return isThere ? SDL_WINDOW_FULLSCREEN : SDL_WINDOW_FULLSCREEN_DESKTOP;
}

static bool IsFullScreen() { return SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN; }

static void ChangeScreen(Uint32 fullScreen) {
  SDL_SetWindowFullscreen(window, fullScreen);
  FollowScreen();
}

static void ToggleFullScreen() { ChangeScreen(IsFullScreen() ? 0 : FullScreen()); }

void SetRefreshRate(float hertz) {
  refreshRate = hertz;
  if (shown && IsFullScreen()) ChangeScreen(FullScreen());
}

static void SetPaused(bool pause) {
  if (std::exchange(paused, pause) != pause) Application::PutAway(pause);
}

static void TakeKey(const SDL_KeyboardEvent& event) {
  const bool altEnter = event.keysym.sym == SDLK_RETURN && event.keysym.mod & KMOD_ALT;
  if (event.type == SDL_KEYUP) return Input::Release(SDL_GetKeyName(event.keysym.sym));
  if (event.keysym.sym != SDLK_F11 && !altEnter) return Input::Press(SDL_GetKeyName(event.keysym.sym));
  if (!event.repeat) ToggleFullScreen();
}

// While a button is held the mouse is told of also beyond the window; for the game it then stays at the edge.
static void TakeMouse(PointerChange change, int x, int y) {
  int width, height;  // which a dense screen tells in larger units than its pixels
  SDL_GetWindowSize(window, &width, &height);
  const Vec2 inside(std::clamp(x, 0, width - 1), std::clamp(y, 0, height - 1));
  Input::Point(change, inside * size / Vec2(width, height));
}

// Lists know one way only: to the right goes on in them, as down does.
static void TakeWheel(Vec2 turns) { Input::TurnWheel(std::abs(turns.x) > std::abs(turns.y) ? -turns.x : turns.y); }

static void TakeFinger(PointerChange change, const SDL_TouchFingerEvent& event) {
  static std::vector<SDL_FingerID> fingers;  // by pointer id
  constexpr SDL_FingerID nobody = -1;
  auto place = std::ranges::find(fingers, event.fingerId);
  if (place == fingers.end()) place = std::ranges::find(fingers, nobody);
  if (place == fingers.end()) place = fingers.insert(place, nobody);
  *place = change == PointerChange::Up ? nobody : event.fingerId;
  Input::Point(change, Vec2(event.x, event.y) * size, int(place - fingers.begin()));
}

static void TakeWindow(const SDL_WindowEvent& event) {
  switch (event.event) {
    case SDL_WINDOWEVENT_EXPOSED:
      uncovered = true;
      return;
    case SDL_WINDOWEVENT_SIZE_CHANGED:
      uncovered = true;
      return ReadSize();
    case SDL_WINDOWEVENT_DISPLAY_CHANGED:
      return FollowScreen();
    case SDL_WINDOWEVENT_MINIMIZED:
    case SDL_WINDOWEVENT_FOCUS_LOST:
      return SetPaused(true);
    case SDL_WINDOWEVENT_FOCUS_GAINED:
      return SetPaused(false);
  }
}

static void Take(const SDL_Event& event) {
  if (!shown && event.type != SDL_QUIT) return;
  switch (event.type) {
    case SDL_QUIT:
      paused = false;
      return Application::Quit();
    case SDL_WINDOWEVENT:
      return TakeWindow(event.window);
    case SDL_AUDIODEVICEREMOVED:
      return Audio::Lose(event.adevice.which);
    case SDL_KEYDOWN:
    case SDL_KEYUP:
      return TakeKey(event.key);
    case SDL_TEXTINPUT:
      return Input::Type(event.text.text);
    case SDL_MOUSEMOTION:
      return TakeMouse(PointerChange::Move, event.motion.x, event.motion.y);
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      if (event.button.button != SDL_BUTTON_LEFT) return;
      return TakeMouse(event.type == SDL_MOUSEBUTTONDOWN ? PointerChange::Down : PointerChange::Up, event.button.x,
                       event.button.y);
    case SDL_MOUSEWHEEL:
      return TakeWheel({event.wheel.preciseX, event.wheel.preciseY});
    case SDL_FINGERDOWN:
      return TakeFinger(PointerChange::Down, event.tfinger);
    case SDL_FINGERMOTION:
      return TakeFinger(PointerChange::Move, event.tfinger);
    case SDL_FINGERUP:
      return TakeFinger(PointerChange::Up, event.tfinger);
  }
}

void TakeEvents() {
  SDL_Event event;
  while (SDL_PollEvent(&event) || (paused && !uncovered && SDL_WaitEvent(&event))) Take(event);
  uncovered = false;
}

void TellProblem(const std::string& problem) {
  // TakeEvents isn't called any more, so a request to end the game must end it at once. On some desktops the box is a
  // program of its own, which goes with the game.
  for (const int request : {SIGTERM, SIGINT}) std::signal(request, SIG_DFL);
  pthread_atfork(nullptr, nullptr, [] { prctl(PR_SET_PDEATHSIG, SIGTERM); });
  SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, "Drenwick!", problem.c_str(), window);
}

void OpenUrl(const std::string& url) {
  if (!shown) return Log::Info("would open {}", url);
  if (SDL_OpenURL(url.c_str()) != 0) Log::Warning("{} can't be opened: {}", url, SDL_GetError());
}

void CopyText(const std::string& text) {
  if (!shown) return Log::Info("would copy to the clipboard: {}", text);
  if (SDL_SetClipboardText(text.c_str()) != 0) Log::Warning("The clipboard can't be used: {}", SDL_GetError());
}

}  // namespace Engine::Window
