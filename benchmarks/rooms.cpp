// A room of a run: from the wish to load it to its first frame (goal: below 150 ms), and a frame of the fullest one
// while all its towers fall (goal: at most 1.3 times a step of the same bodies in the bare physics library) and once
// they lie (no allocations).
#include <benchmark/benchmark.h>

#include "benchmarks/allocations.h"
#include "commons/Runtime/News/news.h"
#include "engine/application.h"
#include "engine/drawing/render.h"
#include "engine/physics/physics-world.h"
#include "engine/window.h"
#include "gameplay/Runtime/Blocks/block-destruction.h"
#include "gameplay/Runtime/Score/room-score.h"
#include "gameplay/gameplay-scope.h"

namespace Talvero::Ottrel::Gameplay {
namespace {

constexpr const char* FullestRoom = "3 8 1";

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
  Window::StartDrawing();
  Graphics::DrawFrame();  // the first one of all wakes the graphics driver
  for (auto _ : state) {
    Scenes::Load("Gameplay");
    do Application::Frame();
    while (!IsThere());
    Application::Frame();
    Graphics::DrawFrame();
  }
  Application::Close();
}
BENCHMARK(LoadRoomToFirstFrame)->Unit(benchmark::kMillisecond)->Iterations(10);

size_t LetThemFall() {
  Scenes::Load("Gameplay");
  for (int i = 0; i < 90; ++i) Application::Frame(Time::FixedDelta);
  const std::vector<Ref<Block>> blocks = FindAll<Block>();
  for (size_t i = 0; i < blocks.size(); ++i) {
    blocks[i]->SetHp(1e9f);
    blocks[i]->GetBody()->SetVelocity({i % 2 ? 4.0f : -4.0f, 5});
  }
  return blocks.size();
}

// The second time: sounds, which are made beside the game when it has loudspeakers, and pools are ready then.
size_t LetTowersFall() {
  Begin();
  LetThemFall();
  for (int i = 0; i < 200; ++i) Application::Frame(Time::FixedDelta);
  return LetThemFall();
}

void CountFrames(benchmark::State& state) {
  const size_t before = Allocations();
  for (auto _ : state) Application::Frame(Time::FixedDelta);
  ReportAllocations(state, before);
  Application::Close();
}

void FrameWhileTowersFall(benchmark::State& state) {
  state.counters["blocks"] = static_cast<double>(LetTowersFall());
  CountFrames(state);
}
BENCHMARK(FrameWhileTowersFall)->Unit(benchmark::kMicrosecond)->Iterations(60);

// What a hard throw does at once, told to everybody who counts it (no allocations).
void NewsOfOneHit(benchmark::State& state) {
  Begin();
  LetThemFall();
  const auto news = Scopes::Root()->Get<News>();
  const auto tell = [&] {
    for (int i = 0; i < 20; ++i) {
      news->Tell(BlockDestroyed{BlockMaterial::Wood});
      news->Tell(ObjectScored{120, BlockMaterial::Wood});
    }
  };
  tell();
  const size_t before = Allocations();
  for (auto _ : state) tell();
  ReportAllocations(state, before);
  Application::Close();
}
BENCHMARK(NewsOfOneHit)->Unit(benchmark::kMicrosecond);

void StepWhileTowersFallInBareLibrary(benchmark::State& state) {
  LetTowersFall();
  b2World& room = PhysicsWorld::World();
  room.SetContactListener(nullptr);  // from now on nobody hears of it
  for (auto _ : state) room.Step(Time::FixedDelta, 8, 3);
  Application::Close();
}
BENCHMARK(StepWhileTowersFallInBareLibrary)->Unit(benchmark::kMicrosecond)->Iterations(60);

void FrameOnceTowersLie(benchmark::State& state) {
  LetTowersFall();
  for (int i = 0; i < 400; ++i) Application::Frame(Time::FixedDelta);
  CountFrames(state);
}
BENCHMARK(FrameOnceTowersLie)->Unit(benchmark::kMicrosecond)->Iterations(60);

}  // namespace
}  // namespace Talvero::Ottrel::Gameplay
