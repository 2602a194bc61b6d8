// The throwing range: a whole frame of it while 300 blocks tumble (against the same bodies in the bare physics library,
// StepRoomInBareLibrary: at most 1.5 times), a cut in the ground (below 0.3 ms) and the next picture of it (below 1
// ms), the preview of a throw (below 0.2 ms), and a hero in flight (no allocations).
#include <benchmark/benchmark.h>

#include "benchmarks/allocations.h"
#include "benchmarks/tumbling-blocks.h"
#include "engine/application.h"
#include "engine/drawing/draw-list.h"
#include "engine/sound/audio.h"
#include "engine/window.h"
#include "gameplay/Runtime/Blocks/block.h"
#include "gameplay/Runtime/Daraz/trajectory-preview.h"
#include "gameplay/Runtime/Enemies/enemy.h"
#include "gameplay/Runtime/Terrain/terrain.h"
#include "gameplay/gameplay-scope.h"
#include "tests/playing.h"

namespace Talvero::Ottrel::Gameplay {
namespace {

struct RangeInPlay {
  RangeInPlay() {
    Application::Close();
    Application::StartHeadless();
    Scenes::Load("Range");
    Run(90);
  }
  ~RangeInPlay() { Application::Close(); }

  static void Run(int frames) {
    for (; frames > 0; --frames) Application::Frame(Time::FixedDelta);
  }
};

void FrameOfTheRange(benchmark::State& state) {
  RangeInPlay range;
  for (const Ref<Block>& block : FindAll<Block>()) Destroy(*block->object);
  Destroy(*Find<GameplayTerrainView>()->object);
  TumblingBlocks::AddWalls();
  Enemy& enemy = Clone(Assets::Component<Enemy>("hills-medium-enemy"), Vec3(0, 100, 0), 0);
  enemy.GetBody()->SetSimulated(false);
  The<RoomEnemyContext>().Add(enemy);  // while one is left, no new towers come
  for (int i = 0; i < TumblingBlocks::Count; ++i) {
    Block& block = Clone(Assets::Component<Block>("wood-small-box"), Vec3(TumblingBlocks::PlaceOf(i), 0), 0);
    block.SetHp(1e9f);
    block.outOfBoundsThreshold = 1e9f;  // the room is larger than what the camera shows
    block.Initialize();
  }
  int step = 0;
  const auto run = [&] {
    Physics::SetGravity(TumblingBlocks::GravityAt(step++));
    range.Run(1);
  };
  while (step < 300) run();
  const size_t before = Allocations();
  for (auto _ : state) run();
  ReportAllocations(state, before);
  Physics::SetGravity(TumblingBlocks::GravityAt(0));
}
BENCHMARK(FrameOfTheRange)->Unit(benchmark::kMicrosecond)->Iterations(2000);

// The ground with as many points as it has after a long fight, and a hole to be cut into it.
struct CutGround {
  RangeInPlay range;
  GameplayTerrainView& ground = *Find<GameplayTerrainView>();
  Path outline{{-20, -10}, {20, -10}};
  Paths hole;
  IPolygonClipper& clipper = The<IPolygonClipper>();

  CutGround() {
    for (int i = 0; i < 198; ++i) {
      const float x = 20 - 40 * static_cast<float>(i) / 197;
      outline.push_back({x, 2 * Noise(Vec2(x * 0.3f, 0)) + 0.3f * Noise(Vec2(x * 3, 0))});
    }
    hole = {ClipPath({.Position = outline[100], .Primitive = ClipColliderPrimitive::Circle, .Size = {1.7f, 1.7f}})};
  }

  // How long something takes after each cut.
  template <class Timed>
  void Measure(benchmark::State& state, bool withCut, const Timed& timed) {
    clipper.Clip(ground, hole);
    if (FindAll<GameplayTerrainView>().size() > 1) state.SkipWithError("the cut should leave one piece");
    for (auto _ : state) {
      ground.SetPaths({outline});
      Physics::Step();
      timed();
      if (!withCut) clipper.Clip(ground, hole);
      const auto start = std::chrono::steady_clock::now();
      if (withCut) clipper.Clip(ground, hole);
      timed();
      state.SetIterationTime(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
    }
  }
};

void CutGroundOf200Points(benchmark::State& state) {
  // Any question needs the new shapes.
  CutGround().Measure(state, true, [] { Physics::Raycast({0, 20}, {0, -1}, 1); });
}
BENCHMARK(CutGroundOf200Points)->Unit(benchmark::kMicrosecond)->UseManualTime();

void PictureAfterACut(benchmark::State& state) {
  Window::StartDrawing();
  CutGround cut;
  ShapeRenderer& picture = *cut.ground.terrainRenderer;
  picture.grown = {cut.outline};
  DrawList list;
  cut.Measure(state, false, [&] {
    list.Clear({-20, -10}, 0.01f);
    list.Add(picture);
  });
}
BENCHMARK(PictureAfterACut)->Unit(benchmark::kMicrosecond)->UseManualTime();

void PreviewOfAThrow(benchmark::State& state) {
  RangeInPlay range;
  auto& preview = The<DynamicAimLineSystem>();
  The<ActiveAimContext>().ActiveAim = Vec2(0.7f, 0.7f);
  preview.FixedUpdate(Time::FixedDelta);
  const size_t before = Allocations();
  for (auto _ : state) preview.FixedUpdate(Time::FixedDelta);
  ReportAllocations(state, before);
}
BENCHMARK(PreviewOfAThrow)->Unit(benchmark::kMicrosecond);

void FrameWithAHeroInFlight(benchmark::State& state) {
  RangeInPlay range;
  The<IDarazShootController>().Shoot({0.05f, 1});
  range.Run(20);
  const size_t before = Allocations();
  for (auto _ : state) range.Run(1);
  ReportAllocations(state, before);
}
BENCHMARK(FrameWithAHeroInFlight)->Unit(benchmark::kMicrosecond)->Iterations(100);

}  // namespace
}  // namespace Talvero::Ottrel::Gameplay
