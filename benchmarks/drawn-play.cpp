// What a player would notice: frames that take long because a screen comes or something is seen for the first time
// (goal: 8 ms), and the room that pictures take in an hour (goals: 100 MB on the graphics card at any time, 50 MB in
// the cache folder).
//
// Only the processor time of the game's own thread counts, and nothing is handed to the graphics library but letters
// and pictures: the machine may be busy, and have no graphics card. Measure twice: the first time of all, pictures are
// drawn anew.
#include <benchmark/benchmark.h>

#include <ctime>
#include <set>

#include "commons/Runtime/PlayerResources/player-resources.h"
#include "engine/data/assets.h"
#include "engine/data/files.h"
#include "engine/data/json.h"
#include "engine/drawing/draw-list.h"
#include "engine/drawing/picture-cache.h"
#include "engine/drawing/sight.h"
#include "engine/lists.h"
#include "engine/recording.h"
#include "engine/sound/audio.h"
#include "engine/time.h"
#include "engine/window.h"
#include "game-commons/Runtime/Characters/character-configuration.h"
#include "game-commons/Runtime/Characters/player-characters.h"
#include "game-commons/Runtime/Progress/game-progress.h"
#include "game-commons/Runtime/Runs/play-run-handler.h"
#include "metagame/Runtime/Commons/Features/feature-access.h"
#include "tests/machine-player.h"
#include "tests/playing.h"
#include "ui/view.h"

namespace Talvero::Ottrel::Gameplay {
namespace {

// --- frames, and which of them take long

double Milliseconds() {
  timespec now{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
  return static_cast<double>(now.tv_sec) * 1e3 + static_cast<double>(now.tv_nsec) / 1e6;
}

constexpr double Goal = 8;

struct Seen {
  std::map<std::string, double> slowest;  // frame, by the view that came last
  std::set<std::string> views;            // that are open
  size_t textureBytes = 0;                // the most
  int frames = 0, slow = 0;
};
Seen seen;

void AddEverythingSeen() {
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

// The first view that wasn't there before; empty: none.
std::string NewView() {
  std::set<std::string> views;
  std::string found;
  for (const Ref<UI::View>& view : FindAll<UI::View>()) {
    const std::string& name = view->object->name;
    if (!seen.views.contains(name) && found.empty()) found = name;
    views.insert(name);
  }
  seen.views = std::move(views);
  return found;
}

void Frame(double seconds) {
  static std::string last;
  const int64_t since = Scenes::Since();
  const double start = Milliseconds();
  Application::Frame(seconds);
  const bool isLoaded = Scenes::Since() != since;  // the new scene is seen in the next frame
  if (!isLoaded) AddEverythingSeen();
  const double taken = Milliseconds() - start;
  if (const std::string view = NewView(); isLoaded || !view.empty())
    last = isLoaded ? "scene " + Scenes::Current() : view;
  double& slowest = seen.slowest[last];
  slowest = std::max(slowest, taken);
  seen.slow += taken > Goal;
  if (++seen.frames % 300 == 0) Graphics::DrawFrame();  // what cameras draw into takes room, too
  seen.textureBytes = std::max(seen.textureBytes, TextureBytes());
}

void Show(float seconds) {
  for (; seconds > 0; seconds -= Time::FixedDelta) Frame(Time::FixedDelta);
}

void Report(benchmark::State& state) {
  std::vector<std::pair<double, std::string>> all;
  for (const auto& [name, slowest] : seen.slowest) all.emplace_back(slowest, name);
  std::sort(all.rbegin(), all.rend());
  for (const auto& [slowest, name] : all)
    if (slowest > Goal) fmt::print("{:6.1f} ms  {}\n", slowest, name);
  state.counters["frames"] = seen.frames;
  state.counters["slowFrames"] = seen.slow;
  state.counters["graphicsMB"] = double(seen.textureBytes) / 1e6;
}

// --- somebody who has seen and won much: no screen is fuller

void Prepare(int world) {
  Application::Close();
  Application::StartHeadless();
  Audio::Open();  // with loudspeakers, other threads render the sounds
  Window::SetSize({2400, 1080});
  Window::StartDrawing();
  auto& features = The<Metagame::Commons::FeatureAccessTracker>();
  const Json flags = Json::ParseAuthored(Assets::Text("tutorial-flags")->text, "tutorial-flags");
  for (const auto& learnt : flags.As<std::vector<std::string>>()) features.RecordSeenFtue(learnt);
  features.RecordAccessedFeature(Metagame::Commons::FeatureAccessConstants::FirstPlay);  // new players start in a run
  auto& progress = The<Commons::IGameProgressController>();
  while (progress.GetCurrentWorldIndex() + 1 < world) progress.FinishCurrentWorld();
  auto& heroes = The<Commons::PlayerCharacterRepository>();
  for (const auto& known : The<Commons::CharacterCollection>().characters) {
    const auto hero = heroes.Get(known->id);
    hero->Level = 4 * world;
    hero->ConfirmedStars = 2;
    heroes.Update(hero);
  }
  auto& balances = The<Talvero::Commons::PlayerResourceHandler>();
  for (const char* id : {"gold", "gems", "hero_keys", "talent_keys", "energy"}) balances.Update(id, 5000);
  Files::WriteDue();  // no frame of the game has so much to store
}

void Begin(int world) {
  Prepare(world);
  The<Commons::IRunLoader>().UnloadRunAsync(false);  // as after a run
  Show(3);
}

// Players look at a still picture until the menu is drawn for the first time. What is made only once, such as the pages
// of pictures, is made behind it and doesn't count.
void Start(int world) {
  Prepare(world);
  Scenes::Load("Start");
  Show(0.2f);
  seen = {};
}

std::vector<std::string> Buttons() {
  std::vector<std::string> names;
  for (const Ref<Button>& button : FindAll<Button>()) {
    const std::string& name = button->object->name;
    if (PlaceToTap(*button) && !IsIn(name, names)) names.push_back(name);
  }
  return names;
}

void Tap(std::string_view name) {
  for (const Ref<Button>& button : FindAll<Button>())
    if (const auto place = button->object->name == name ? PlaceToTap(*button) : std::nullopt) {
      Input::Point(PointerChange::Down, *place * Window::Size());
      Input::Point(PointerChange::Up, *place * Window::Size());
      return;
    }
}

using Way = std::vector<std::string>;  // from the menu, button by button
void Go(const Way& way) {
  Begin(6);
  for (const std::string& button : way) {
    Tap(button);
    Show(1);
  }
}

// All that two taps lead to.
void FirstFrameOfEachScreen(benchmark::State& state) {
  Start(6);
  for (auto _ : state) {
    std::vector<Way> ways{{}};
    for (size_t i = 0; i < ways.size(); ++i) {
      const Way way = ways[i];
      Go(way);
      for (const std::string& button : Buttons()) {
        const auto known = seen.slowest.size();
        Way next = way;
        next.push_back(button);
        Go(next);
        if (seen.slowest.size() > known && next.size() < 2) ways.push_back(next);
      }
    }
  }
  Application::Close();
  Report(state);
}
BENCHMARK(FirstFrameOfEachScreen)->Unit(benchmark::kSecond)->Iterations(1);

// That go onto the board of the ball event one after the other.
void FrameOfFiftyBalls(benchmark::State& state) {
  Application::Close();
  Application::StartHeadless();
  Window::StartDrawing();
  setenv("BALLS", "50", true);
  Scenes::Load("PlinkoGameplay");
  Show(3);
  Tap("Launch");
  Show(0.5f);
  seen = {};
  size_t most = 0;
  for (auto _ : state) {
    Frame(1 / 60.0);
    most = std::max(most, FindAll<Body>().size());
  }
  state.counters["bodies"] = static_cast<double>(most);
  state.counters["slowFrames"] = seen.slow;
  Application::Close();
}
BENCHMARK(FrameOfFiftyBalls)->Unit(benchmark::kMillisecond)->Iterations(900);

double CacheMegabytes() {
  uintmax_t bytes = 0;
  std::error_code ignored;
  for (const auto& file : std::filesystem::directory_iterator(PictureCache::Folder(), ignored))
    bytes += file.file_size(ignored);
  return double(bytes) / 1e6;
}

// Through all worlds, with a look at each screen of the menu before every run.
void AnHourOfPlay(benchmark::State& state) {
  Start(1);
  const int hour = 3600 * 50;
  for (auto _ : state)
    for (int run = 0; seen.frames < hour; ++run) {
      Begin(1 + run % 6);
      for (const std::string& button : Buttons()) {
        Tap(button);
        Show(1);
        if (Scenes::Current() != "Main") break;
        Tap("Back");
        Tap("Close");
        Show(0.5f);
      }
      Begin(1 + run % 6);
      MachinePlayer(Strength::Good, run, Frame).PlayRun();
    }
  Application::Close();
  Report(state);
  state.counters["cacheMB"] = CacheMegabytes();
}
BENCHMARK(AnHourOfPlay)->Unit(benchmark::kSecond)->Iterations(1);

}  // namespace
}  // namespace Talvero::Ottrel::Gameplay
