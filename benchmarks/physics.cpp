// A room of 300 tumbling blocks, through the engine and in the bare library under it: a step should cost at most 1.3
// times as much.
#include <benchmark/benchmark.h>
#include <box2d/box2d.h>

#include "benchmarks/allocations.h"
#include "benchmarks/tumbling-blocks.h"
#include "engine/data/describe.h"
#include "engine/geometry.h"
#include "engine/physics/physics.h"
#include "engine/time.h"

namespace Engine {
namespace {

using namespace TumblingBlocks;

class Breakable : public Component {
 public:
  float damage = 0;
  void OnContactBegin(const Contact& contact) override { damage += glm::length(contact.relativeVelocity); }
  DESCRIBE(Breakable, (Component), damage)
};
REGISTER(Breakable)

// Walls on all sides, the blocks stacked between them, and the trigger that tells what the camera sees.
void BuildRoom() {
  AddWalls();
  for (int i = 0; i < Count; ++i) {
    SceneObject& block = CreateObject("Block");
    block.SetPosition(PlaceOf(i));
    block.Add<Body>();
    block.Add<BoxCollider>().SetSize(TumblingBlocks::Size);
    block.Add<Breakable>();
  }
  auto& visible = CreateObject("Visible").Add<BoxCollider>();
  visible.SetTrigger(true);
  visible.SetSize({40, 30});
}

void StepRoom(benchmark::State& state) {
  BuildRoom();
  int step = 0;
  const auto run = [&] {
    Physics::SetGravity(GravityAt(step++));
    Scenes::FixedUpdate();
    Physics::Step();
    Scenes::EndFrame();
  };
  while (step < 300) run();
  const size_t before = Allocations();
  for (auto _ : state) run();
  ReportAllocations(state, before);
  Physics::SetGravity(GravityAt(0));
  Scenes::Close();
}
BENCHMARK(StepRoom)->Unit(benchmark::kMicrosecond)->Iterations(3000);

void StepRoomInBareLibrary(benchmark::State& state) {
  b2World world({0, 0});
  const auto add = [&](Vec2 position, Vec2 size, b2BodyType type) {
    b2BodyDef definition;
    definition.type = type;
    definition.position = {position.x, position.y};
    definition.angularDamping = 0.05f;
    b2PolygonShape shape;
    shape.SetAsBox(size.x / 2, size.y / 2);
    b2FixtureDef fixture;
    fixture.shape = &shape;
    fixture.density = 1 / (size.x * size.y);
    fixture.friction = 0.4f;
    world.CreateBody(&definition)->CreateFixture(&fixture);
  };
  for (const Vec2 side : Sides) add(Room.Center() + side * Room.Size(), Room.Size(), b2_staticBody);
  for (int i = 0; i < Count; ++i) add(PlaceOf(i), TumblingBlocks::Size, b2_dynamicBody);
  int step = 0;
  const auto run = [&] {
    const Vec2 gravity = GravityAt(step++);
    world.SetGravity({gravity.x, gravity.y});
    world.Step(Time::FixedDelta, 8, 3);
  };
  while (step < 300) run();
  for (auto _ : state) run();
}
BENCHMARK(StepRoomInBareLibrary)->Unit(benchmark::kMicrosecond)->Iterations(3000);

void StepRoomAtRest(benchmark::State& state) {
  BuildRoom();
  for (int step = 0; step < 500; ++step) Physics::Step();
  const size_t before = Allocations();
  for (auto _ : state) Physics::Step();
  ReportAllocations(state, before);
  Scenes::Close();
}
BENCHMARK(StepRoomAtRest)->Unit(benchmark::kMicrosecond);

// While the player aims, the way of the throw is asked for anew in every step.
void AskAlong200PlacesOfAThrow(benchmark::State& state) {
  BuildRoom();
  for (int step = 0; step < 100; ++step) Physics::Step();
  auto& hero = CreateObject("Hero").Add<CircleCollider>();
  std::array<Ref<Collider>, 16> buffer;
  const size_t before = Allocations();
  for (auto _ : state)
    for (int i = 0; i < 200; ++i)
      benchmark::DoNotOptimize(
          Physics::Overlap(hero, {{-10 + 0.1f * float(i), 5}, float(i)}, {AllLayers, true}, buffer));
  ReportAllocations(state, before);
  Scenes::Close();
}
BENCHMARK(AskAlong200PlacesOfAThrow)->Unit(benchmark::kMicrosecond);

// What an explosion that bites into the ground costs the world.
void ReplaceTerrainOf200Points(benchmark::State& state) {
  Path outline{{-20, -10}, {20, -10}};
  for (int i = 0; i < 198; ++i) {
    const float x = 20 - 40 * float(i) / 197;
    outline.push_back({x, 3 * Noise(Vec2(x * 0.3f, 0)) + 0.3f * Noise(Vec2(x * 3, 0))});
  }
  auto& terrain = CreateObject("Terrain").Add<PolygonCollider>();
  int step = 0;
  for (auto _ : state) {
    outline[0].y = -10 - 0.1f * float(step++ % 2);
    terrain.SetPaths({outline});
    Physics::Step();
  }
  Scenes::Close();
}
BENCHMARK(ReplaceTerrainOf200Points)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Engine
