// How long a player waits for the first frame, and whether a frame in which nothing new happens takes memory.
#include <benchmark/benchmark.h>

#include <cstdlib>
#include <new>

#include "engine/application.h"
#include "engine/files.h"
#include "engine/scene.h"

using namespace Engine;

static size_t allocations = 0;

void* operator new(size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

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
  for (int i = 0; i < 120; ++i) Application::Frame();
  const size_t before = allocations;
  for (auto _ : state) Application::Frame();
  state.counters["allocations"] = benchmark::Counter(double(allocations - before), benchmark::Counter::kAvgIterations);
}
BENCHMARK(SteadyFrame)->Unit(benchmark::kMicrosecond);
