// What pictures cost beyond a steady frame: the first one of a screen (goal: 8 ms), and the room that all of them take
// once a player has seen the whole game (goals: 100 MB on the graphics card at any time, 50 MB in the cache folder).
// Only our own time counts, so nothing is handed to the graphics library but letters and pictures.
#include <benchmark/benchmark.h>

#include <cstdlib>

#include "engine/application.h"
#include "engine/drawing/draw-list.h"
#include "engine/drawing/picture-cache.h"
#include "engine/drawing/sight.h"
#include "engine/ui/ui.h"
#include "engine/window.h"

using namespace Engine;

static void AddEverythingSeen() {
  static Sight sight;
  static DrawList list;
  for (const Ref<Camera>& camera : FindAll<Camera>()) {
    if (!camera->IsActive()) continue;
    const Texture* target = camera->target.get();
    sight.Look(*camera);
    list.Clear(camera->View().min, camera->View().Size().y / (target ? float(target->height) : Window::Size().y));
    sight.Draw(list);
  }
}

static void Show(int frames) {
  for (; frames > 0; --frames) {
    Application::Frame();
    AddEverythingSeen();
  }
}

static bool Tap(std::string_view name) {
  for (const Ref<Button>& button : FindAll<Button>())
    if (button->object->name == name && button->IsActive()) {
      button->clicked.Raise();
      return true;
    }
  return false;
}

static void OpenMenu() {
  Application::Close();
  Application::StartHeadless();
  Window::SetSize({2400, 1080});
  Window::StartDrawing();
  Scenes::Load("Main");
  Show(120);
}

// The longest frame while a screen comes, which takes it half a second. Only the first time in a program is what a
// player sees: later all letters and pictures of that size are known.
static void FirstFrameOf(benchmark::State& state, const char* screen) {
  OpenMenu();
  for (auto _ : state) {
    double longest = 0;
    if (!Tap(screen)) state.SkipWithError("there is no such button");
    for (int frame = 0; frame < 30; ++frame) {
      Application::Frame();
      const auto start = std::chrono::steady_clock::now();
      AddEverythingSeen();
      longest = std::max(longest, std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
    }
    state.SetIterationTime(longest);
  }
  Application::Close();
}
#define SCREEN(name) \
  BENCHMARK_CAPTURE(FirstFrameOf, name, #name)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(1)
SCREEN(Settings);
SCREEN(Heroes);
SCREEN(Talents);
SCREEN(Shop);

static double CacheMegabytes() {
  uintmax_t bytes = 0;
  std::error_code ignored;
  for (const auto& file : std::filesystem::directory_iterator(PictureCache::Folder(), ignored))
    bytes += file.file_size(ignored);
  return double(bytes) / 1e6;
}

// Each world's rooms, and the menu with its screens between them.
static void SeeAllWorlds(benchmark::State& state) {
  size_t most = 0;
  const auto look = [&](int frames) {
    for (int i = 0; i < frames; ++i) {
      Show(1);
      most = std::max(most, TextureBytes());
    }
  };
  for (auto _ : state)
    for (int world = 1; world <= 6; ++world) {
      OpenMenu();
      for (const char* screen : {"Settings", "Heroes", "Talents", "Shop"}) {
        Tap(screen);
        look(60);
        Tap("Back") || Tap("Close");
        look(30);
      }
      for (int room = 1; room <= 8; ++room) {
        setenv("ROOM", fmt::format("{} {}", world, room).c_str(), true);
        Scenes::Load("Gameplay");
        look(150);
      }
    }
  Application::Close();
  state.counters["graphicsMB"] = double(most) / 1e6;
  state.counters["cacheMB"] = CacheMegabytes();
}
BENCHMARK(SeeAllWorlds)->Unit(benchmark::kSecond)->Iterations(1);
