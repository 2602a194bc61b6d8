// A room of a run: from the wish to load it to its first frame (goal: below 150 ms), and a frame of the fullest one
// while all its towers fall (goal: at most 1.3 times a step of the same bodies in the bare physics library) and once
// they lie (no allocations).
#include <benchmark/benchmark.h>

#include "benchmarks/allocations.h"
#include "engine/application.h"
#include "engine/physics-world.h"
#include "gameplay/Runtime/Blocks/block.h"
#include "gameplay/gameplay-scope.h"

namespace Talvero::Ottrel::Gameplay {
namespace {

constexpr const char* FullestRoom = "3 10 1";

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

size_t LetTowersFall() {
  Begin();
  Scenes::Load("Gameplay");
  for (int i = 0; i < 90; ++i) Application::Frame(Time::FixedDelta);
  const std::vector<Ref<Block>> blocks = FindAll<Block>();
  for (size_t i = 0; i < blocks.size(); ++i) {
    blocks[i]->SetHp(1e9f);
    blocks[i]->GetBody()->SetVelocity({i % 2 ? 4.0f : -4.0f, 5});
  }
  return blocks.size();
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

void CopyInto(b2World& world, b2Body& body) {
  b2BodyDef definition;
  definition.type = body.GetType();
  definition.position = body.GetPosition();
  definition.angle = body.GetAngle();
  definition.linearVelocity = body.GetLinearVelocity();
  definition.enabled = body.IsEnabled();
  b2Body* copy = world.CreateBody(&definition);
  for (const b2Fixture* part = body.GetFixtureList(); part; part = part->GetNext()) {
    b2FixtureDef fixture;
    fixture.shape = part->GetShape();
    fixture.density = part->GetDensity();
    fixture.friction = part->GetFriction();
    fixture.isSensor = part->IsSensor();
    fixture.filter = part->GetFilterData();
    copy->CreateFixture(&fixture);
  }
}

void StepWhileTowersFallInBareLibrary(benchmark::State& state) {
  LetTowersFall();
  b2World& room = PhysicsWorld::World();
  b2World bare(room.GetGravity());
  for (b2Body* body = room.GetBodyList(); body; body = body->GetNext()) CopyInto(bare, *body);
  for (auto _ : state) bare.Step(Time::FixedDelta, 8, 3);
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
