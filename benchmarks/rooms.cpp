// A room of a run: from the wish to load it to its first frame (goal: below 150 ms), and a frame of the fullest one
// while all its towers fall (no allocations once they have).
#include <benchmark/benchmark.h>

#include "benchmarks/allocations.h"
#include "engine/application.h"
#include "engine/physics.h"
#include "gameplay/Runtime/Blocks/block.h"
#include "gameplay/gameplay-scope.h"

namespace Talvero::Ottrel::Gameplay {
namespace {

constexpr const char* FullestRoom = "3 9 1";

bool IsThere() {
  const Ref<GameplayLifetimeScope> room = Find<GameplayLifetimeScope>();
  return room && room->GetScope();
}

void Begin() {
  Application::Close();
  Application::StartHeadless();
  setenv("ROOM", FullestRoom, true);
}

void LoadRoomToFirstFrame(benchmark::State& state) {
  Begin();
  for (auto _ : state) {
    Scenes::Load("Gameplay");
    do Application::Frame();
    while (!IsThere());
    Application::Frame();
  }
  Application::Close();
}
BENCHMARK(LoadRoomToFirstFrame)->Unit(benchmark::kMillisecond)->Iterations(10);

void FrameWhileTowersFall(benchmark::State& state) {
  Begin();
  Scenes::Load("Gameplay");
  for (int i = 0; i < 90; ++i) Application::Frame(Time::FixedDelta);
  const std::vector<Ref<Block>> blocks = FindAll<Block>();
  for (size_t i = 0; i < blocks.size(); ++i) {
    blocks[i]->SetHp(1e9f);
    blocks[i]->GetBody()->SetVelocity({i % 2 ? 4.0f : -4.0f, 5});
  }
  const size_t before = Allocations();
  for (auto _ : state) Application::Frame(Time::FixedDelta);
  ReportAllocations(state, before);
  state.counters["blocks"] = static_cast<double>(blocks.size());
  Application::Close();
}
BENCHMARK(FrameWhileTowersFall)->Unit(benchmark::kMicrosecond)->Iterations(60);

}  // namespace
}  // namespace Talvero::Ottrel::Gameplay
