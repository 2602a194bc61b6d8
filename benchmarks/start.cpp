// How long a player waits for the first frame, and whether a frame in which nothing new happens takes memory.
#include <benchmark/benchmark.h>

#include <cstdlib>

#include "benchmarks/allocations.h"
#include "engine/application.h"
#include "engine/data/files.h"
#include "engine/drawing/render.h"
#include "engine/scene/scene.h"
#include "engine/window.h"

using namespace Engine;

// Until the game has shown itself so many seconds after its start.
static void StartTo(benchmark::State& state, double seconds) {
  const Files::Path folder = std::filesystem::temp_directory_path() / "drenwick-start";
  const Files::Path game = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "drenwick";
  const Files::Path input = folder / "input.jsonl";
  const auto play = [&](double until) {
    Files::Write(input, fmt::format(R"({{"at": {}, "picture": "{}"}})", until, (folder / "seen.png").string()));
    const std::string start =
        fmt::format("{} --headless --data {} --input {}", game.string(), folder.string(), input.string());
    if (std::system(start.c_str()) != 0) state.SkipWithError("the game failed");
  };
  play(0.5);  // the first run of a new player
  for (auto _ : state) play(seconds);
  std::filesystem::remove_all(folder);
}
static void StartToFirstPicture(benchmark::State& state) { StartTo(state, 0.01); }
BENCHMARK(StartToFirstPicture)->Unit(benchmark::kMillisecond)->UseRealTime();
static void StartToMenu(benchmark::State& state) { StartTo(state, 0.2); }
BENCHMARK(StartToMenu)->Unit(benchmark::kMillisecond)->UseRealTime();

static void SteadyFrame(benchmark::State& state) {
  Scenes::Load("Gallery");
  const auto turn = [] {
    Application::Frame();
    Graphics::DrawFrame();
  };
  Window::StartDrawing();
  for (int i = 0; i < 120; ++i) turn();
  const size_t before = Allocations();
  for (auto _ : state) turn();
  ReportAllocations(state, before);
}
BENCHMARK(SteadyFrame)->Unit(benchmark::kMicrosecond);
