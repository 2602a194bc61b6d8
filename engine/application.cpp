#include "engine/application.h"

#include <SDL2/SDL_cpuinfo.h>

#include <cstdlib>
#include <span>

#include "engine/container.h"
#include "engine/data/files.h"
#include "engine/drawing/render.h"
#include "engine/input.h"
#include "engine/log.h"
#include "engine/physics/physics.h"
#include "engine/random.h"
#include "engine/recording.h"
#include "engine/scene/scene.h"
#include "engine/sound/audio.h"
#include "engine/time.h"
#include "engine/ui/ui.h"
#include "engine/window.h"

#if __has_feature(address_sanitizer)
// Its check for leaks misreads the threads' memory of some graphics drivers, and then fails without a leak.
extern "C" const char* __asan_default_options() { return "intercept_tls_get_addr=0"; }
#endif

namespace Engine::Application {

Event<> paused, resumed, quitting;

static bool quits = false, drawsAlways = false;
static int quality = 1;
static std::vector<std::string> pictures;
static std::string failure;  // that ended the game

void Quit() { quits = true; }
void Quit(std::string problem) {
  quits = true;
  failure = std::move(problem);
}

void PutAway(bool away) {
  if (away) Input::ReleaseAll();
  Audio::SetPaused(away);
  (away ? paused : resumed).Raise();
  Files::WriteDue();
}

std::string_view Version() { return DRENWICK_VERSION; }
int VersionCode() {
  int major = 0, minor = 0, patch = 0;
  std::sscanf(DRENWICK_VERSION, "%d.%d.%d", &major, &minor, &patch);
  return (major * 100 + minor) * 100 + patch;
}
int MemoryMegabytes() { return SDL_GetSystemRAM(); }

int Quality() { return quality; }
void SetQuality(int level) { quality = std::clamp(level, 0, int(QualityLevels.size()) - 1); }

void TakePicture(std::string file) { pictures.push_back(std::move(file)); }

// --- a frame

static void Draw() {
  Window::StartDrawing();
  Graphics::DrawFrame();
  for (const std::string& file : std::exchange(pictures, {})) Graphics::SavePicture(file);
  Window::Present();
}

static void StepPhysics() {
  Scopes::FixedTick();
  Scenes::FixedUpdate();
  Physics::Step();
}

void Frame(double seconds) {
  Time::BeginFrame(seconds);
  Flows::Frame();
  Ui::DispatchPointers();
  while (Time::BeginStep()) StepPhysics();
  Scopes::Tick();
  Scenes::Update();
  Scopes::LateTick();
  Physics::Smooth(Time::StepFraction());
  Scenes::LateUpdate();  // trails follow what is shown
  Ui::LayoutNow();
  Files::WriteDue();
  if (Window::IsShown() || drawsAlways || !pictures.empty()) Log::Guarded("drawing", Draw);
  Audio::Frame();
  Flows::EndFrame();
  Scenes::EndFrame();
  Input::EndFrame();
}

// --- the program

static constexpr std::string_view Help = R"(Drenwick! - throw heroes at rooms that break.

  --size WxH       size of the window in pixels, like 1600x900
  --scene ADDRESS  the scene to start with
  --data DIR       where stored games and preferences lie, instead of your own data folder

For tests and development:
  --input FILE     plays recorded input and takes pictures, one JSON object a line:
                     {"at": 1.5, "down": [0.2, 0.6]}   also "move" and "up"; 0..1 of the window from the upper left
                     {"at": 2, "tap": "Play"}          a button by its name, as soon as it is there
                     {"at": 2, "key": "Space"}
                     {"at": 3, "picture": "room.png"}
                     {"at": 3, "quit": true}
  --headless       no window and no sound, as fast as the machine allows, the same every time; ends with its input
                   and fails when the game logged an error
  --sound FILE     writes what would be heard in a headless run into a .wav file
  --draw           draws every frame of a headless run, not only those of pictures: slower, and finds more
)";

struct Options {
  bool headless = false, help = false;
  std::string scene, sound;
  Recording input;
};

static Vec2 ParseSize(const std::string& text) {
  int width = 0, height = 0, end = 0;
  const int found = std::sscanf(text.c_str(), "%5dx%5d%n", &width, &height, &end);
  if (found != 2 || end != int(text.size()) || width < 1 || height < 1) {
    throw std::invalid_argument(fmt::format("--size needs a width and a height like 1600x900, not \"{}\".", text));
  }
  return {width, height};
}

static Options Parse(std::span<const char* const> arguments, std::string_view firstScene) {
  Options options{.scene = std::string(firstScene)};
  for (size_t i = 0; i < arguments.size(); ++i) {
    const std::string option = arguments[i];
    const auto value = [&] {
      if (++i == arguments.size() || !*arguments[i])
        throw std::invalid_argument(fmt::format("{} needs a value.", option));
      return std::string(arguments[i]);
    };
    if (option == "--help") {
      options.help = true;
    } else if (option == "--headless") {
      options.headless = true;
    } else if (option == "--draw") {
      drawsAlways = true;
    } else if (option == "--data") {
      Files::SetData(value());
    } else if (option == "--size") {
      Window::SetSize(ParseSize(value()));
    } else if (option == "--scene") {
      options.scene = value();
    } else if (option == "--sound") {
      options.sound = value();
    } else if (option == "--input") {
      options.input = Recording(value());
    } else {
      throw std::invalid_argument(fmt::format("There is no option \"{}\".", option));
    }
  }
  if (!options.sound.empty() && !options.headless) throw std::invalid_argument("--sound needs --headless.");
  return options;
}

void StartHeadless() {
  setenv("SDL_VIDEODRIVER", "offscreen", true);
  setenv("SDL_AUDIODRIVER", "dummy", true);
  setenv("LC_ALL", "en_US", true);  // players who needn't be asked
  Random::Seed(1);
  Time::Restart();
}

static void Play(Options options) {
  Scenes::Load(options.scene);
  double last = Time::UnscaledNow();
  do {
    Window::TakeEvents();
    options.input.Play(Time::UnscaledNow());
    if (options.headless) {
      Frame();
    } else {
      const double now = Time::UnscaledNow();
      const double passed = now - std::exchange(last, now);
      Frame(Window::IsPaused() ? 0 : passed);
    }
  } while (!quits && !(options.headless && options.input.IsOver()));
  quitting.Raise();
}

void Close() {
  Scenes::Close();
  for (const auto& scope : Scopes::All()) scope->Dispose();
  Flows::EndAll();
  Files::WriteDue();
  Audio::Close();
}

int Run(int argumentCount, const char* const* arguments, std::string_view firstScene) {
  Options options;
  try {
    options = Parse({arguments + 1, size_t(argumentCount - 1)}, firstScene);
  } catch (const std::exception& problem) {
    fmt::print(stderr, "{}\n--help tells what this program takes.\n", problem.what());
    return 2;
  }
  if (options.help) return fmt::print("{}", Help), 0;
  const bool headless = options.headless;
  try {
    Files::LockData();
    if (headless) {
      StartHeadless();
      if (!options.sound.empty()) Audio::Record(options.sound);
    } else {
      Time::UseRealClocks();
      Window::Show();
      Audio::Open();
    }
    Play(std::move(options));
    Close();
    if (!failure.empty()) throw std::runtime_error(failure);
    return headless && Log::ErrorCount() > 0 ? 1 : 0;
  } catch (const std::exception& problem) {
    fmt::print(stderr, "{}\n", problem.what());
    if (!headless) Window::TellProblem(problem.what());  // the player may have no terminal
    return 2;
  }
}

}  // namespace Engine::Application
