// How long a player waits for the first frame, and whether a frame in which nothing new happens takes memory.
#include <benchmark/benchmark.h>

#include <cstdlib>

#include "benchmarks/allocations.h"
#include "engine/application.h"
#include "engine/files.h"
#include "engine/render.h"
#include "engine/scene.h"
#include "engine/window.h"

using namespace Engine;

static void StartToFirstFrame(benchmark::State& state) {
  const Files::Path folder = std::filesystem::temp_directory_path() / "drenwick-start";
  Files::Write(folder / "input.jsonl", R"({"at": 0, "picture": ")" + (folder / "first.png").string() + "\"}");
  const Files::Path game = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "drenwick";
  const std::string start = fmt::format("{} --headless --data {} --input {}", game.string(), folder.string(),
                                        (folder / "input.jsonl").string());
  for (auto _ : state) {
    if (std::system(start.c_str()) != 0) state.SkipWithError("the game failed");
  }
  std::filesystem::remove_all(folder);
}
BENCHMARK(StartToFirstFrame)->Unit(benchmark::kMillisecond)->UseRealTime();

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
