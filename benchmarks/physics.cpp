// A room of 300 tumbling blocks, through the engine and in the bare library under it: our own share should stay small.
#include <benchmark/benchmark.h>
#include <box2d/box2d.h>

#include "benchmarks/allocations.h"
#include "engine/describe.h"
#include "engine/geometry.h"
#include "engine/physics.h"
#include "engine/time.h"

namespace Engine {
namespace {

constexpr int Blocks = 300, Columns = 20;
constexpr Vec2 BlockSize{0.8f, 0.5f};
const Box room{{-10, 0}, {10, 12}};

Vec2 PlaceOfBlock(int i) { return {-9.5f + float(i % Columns), 0.25f + 0.5f * float(i / Columns)}; }

// Down turns slowly, so that nothing ever comes to rest.
Vec2 GravityAt(int step) { return Rotated({0, -9.81f}, 0.5f * float(step)); }

class Breakable : public Component {
 public:
  float damage = 0;
  void OnContactBegin(const Contact& contact) override { damage += glm::length(contact.relativeVelocity); }
  DESCRIBE(Breakable, (Component), damage)
};
REGISTER(Breakable)

void StepRoom(benchmark::State& state) {
  SceneObject& walls = CreateObject("Walls");
  walls.SetPosition(room.Center());
  for (const Vec2 side : {Vec2(1, 0), Vec2(-1, 0), Vec2(0, 1), Vec2(0, -1)}) {
    auto& wall = walls.Add<BoxCollider>();
    wall.SetSize(room.Size());
    wall.SetOffset(side * room.Size());
  }
  for (int i = 0; i < Blocks; ++i) {
    SceneObject& block = CreateObject("Block");
    block.SetPosition(PlaceOfBlock(i));
    block.Add<Body>();
    block.Add<BoxCollider>().SetSize(BlockSize);
    block.Add<Breakable>();
  }
  auto& visible = CreateObject("What the camera sees").Add<BoxCollider>();
  visible.SetTrigger(true);
  visible.SetSize({40, 30});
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
  for (const Vec2 side : {Vec2(1, 0), Vec2(-1, 0), Vec2(0, 1), Vec2(0, -1)})
    add(room.Center() + side * room.Size(), room.Size(), b2_staticBody);
  for (int i = 0; i < Blocks; ++i) add(PlaceOfBlock(i), BlockSize, b2_dynamicBody);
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
  auto& floor = CreateObject("Floor").Add<BoxCollider>();
  floor.SetSize({room.Size().x, 1});
  floor.SetOffset({0, -0.5f});
  for (int i = 0; i < Blocks; ++i) {
    SceneObject& block = CreateObject("Block");
    block.SetPosition(PlaceOfBlock(i));
    block.Add<Body>();
    block.Add<BoxCollider>().SetSize(BlockSize);
    block.Add<Breakable>();
  }
  for (int step = 0; step < 500; ++step) Physics::Step();
  const size_t before = Allocations();
  for (auto _ : state) Physics::Step();
  ReportAllocations(state, before);
  Scenes::Close();
}
BENCHMARK(StepRoomAtRest)->Unit(benchmark::kMicrosecond);

// A hill with a jagged outline, from which an explosion took a bite.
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
