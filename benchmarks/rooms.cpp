// A room of a run: from the wish to load it to its first frame (goal: below 150 ms), a frame of the fullest one
// of each world while all its towers fall (goal: at most 1.3 times a step of the same bodies in the bare physics
// library), and one once they lie (no allocations).
#include <benchmark/benchmark.h>

#include <ctime>

#include "benchmarks/allocations.h"
#include "commons/Runtime/News/news.h"
#include "engine/application.h"
#include "engine/drawing/render.h"
#include "engine/physics/physics-world.h"
#include "engine/window.h"
#include "gameplay/Runtime/Blocks/block-destruction.h"
#include "gameplay/Runtime/Blocks/block.h"
#include "gameplay/Runtime/Enemies/enemy.h"
#include "gameplay/Runtime/Score/room-score.h"
#include "gameplay/gameplay-scope.h"
#include "tests/playing.h"

namespace Talvero::Ottrel::Gameplay {
namespace {

constexpr int FallingFrames = 60;

bool IsThere() {
  const Ref<GameplayLifetimeScope> room = Find<GameplayLifetimeScope>();
  return room && room->GetScope();
}

void Begin(int world = 3, int room = 8) {
  Application::Close();
  Application::StartHeadless();
  setenv("ROOM", fmt::format("{} {}", world, room).c_str(), true);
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

// Nothing breaks or dies, so that the bare library has the same bodies to move.
size_t LetThemFall() {
  Scenes::Load("Gameplay");
  for (int i = 0; i < 200; ++i) Application::Frame(Time::FixedDelta);  // the cards are dealt before the first throw
  const std::vector<Ref<Block>> blocks = FindAll<Block>();
  for (size_t i = 0; i < blocks.size(); ++i) {
    blocks[i]->SetHp(1e9f);
    blocks[i]->GetBody()->SetVelocity({i % 2 ? 4.0f : -4.0f, 5});
  }
  for (const Ref<Enemy>& enemy : FindAll<Enemy>()) {
    enemy->hp = 1e9f;
    enemy->ResetDamage();
  }
  return blocks.size();
}

// The second time: sounds, which are made beside the game when it has loudspeakers, and pools are ready then.
void LetTowersFall(int world = 3, int room = 8) {
  Begin(world, room);
  LetThemFall();
  for (int i = 0; i < 200; ++i) Application::Frame(Time::FixedDelta);
  LetThemFall();
}

int FullestRoom(int world) {
  std::pair<size_t, int> fullest;
  for (int room = 1; room <= 8; ++room) {
    Begin(world, room);
    fullest = std::max(fullest, {LetThemFall(), room});
  }
  return fullest.second;
}

void CountFrames(benchmark::State& state) {
  const size_t before = Allocations();
  for (auto _ : state) Application::Frame(Time::FixedDelta);
  ReportAllocations(state, before);
  Application::Close();
}

double MicrosecondsOf(void (*turn)()) {
  const std::clock_t start = std::clock();
  for (int i = 0; i < FallingFrames; ++i) turn();
  return 1e6 * static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC / FallingFrames;
}

// What the bare library needs so that bodies rub, bounce and ride on belts as in the game: without it they would move
// differently, and cost up to a tenth more or less. No listener hears of their contacts.
class SurfacesOnly final : public b2ContactListener {
 public:
  SurfacesOnly() { PhysicsWorld::World().SetContactListener(this); }
  ~SurfacesOnly() override { PhysicsWorld::World().SetContactListener(&game); }
  void PreSolve(b2Contact* contact, const b2Manifold* before) override { game.PreSolve(contact, before); }

 private:
  b2ContactListener& game = *PhysicsWorld::World().GetContactManager().m_contactListener;
};

// The same bodies fall several times, as other programs disturb some of them.
void FrameWhileTowersFall(benchmark::State& state) {
  const int world = static_cast<int>(state.range(0)), room = FullestRoom(world);
  double frame = INFINITY, bare = INFINITY;
  for (auto _ : state) {
    LetTowersFall(world, room);
    state.counters["blocks"] = static_cast<double>(FindAll<Block>().size());
    frame = std::min(frame, MicrosecondsOf([] { Application::Frame(Time::FixedDelta); }));
    LetTowersFall(world, room);
    const SurfacesOnly surfaces;
    bare = std::min(bare, MicrosecondsOf([] { PhysicsWorld::World().Step(Time::FixedDelta, 8, 3); }));
  }
  Application::Close();
  state.counters["frameUs"] = frame;
  state.counters["timesBare"] = frame / bare;
}
BENCHMARK(FrameWhileTowersFall)->DenseRange(1, 6)->Unit(benchmark::kMillisecond)->Iterations(20);

// All of its pixels, as when the camera moves (goal without a graphics card: 30 ms of processor time).
void DrawWholeRoom(benchmark::State& state) {
  Begin(static_cast<int>(state.range(0)));
  Scenes::Load("Gameplay");
  for (int i = 0; i < 200; ++i) Application::Frame(Time::FixedDelta);
  Window::StartDrawing();
  for (int i = 0; i < 3; ++i) Graphics::DrawFrame();  // new pictures are drawn, and then shown
  for (auto _ : state) {
    Graphics::DrawFrame();  // without a frame of the game before it, it takes nothing over from the last one
    Window::Present();
  }
  Application::Close();
}
BENCHMARK(DrawWholeRoom)->DenseRange(1, 6)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();

// What a hard throw does at once, told to everybody who counts it (no allocations).
void NewsOfOneHit(benchmark::State& state) {
  Begin();
  LetThemFall();
  auto& news = The<News>();
  const auto tell = [&] {
    for (int i = 0; i < 20; ++i) {
      news.Tell(BlockDestroyed{BlockMaterial::Wood});
      news.Tell(ObjectScored{120, BlockMaterial::Wood});
    }
  };
  tell();
  const size_t before = Allocations();
  for (auto _ : state) tell();
  ReportAllocations(state, before);
  Application::Close();
}
BENCHMARK(NewsOfOneHit)->Unit(benchmark::kMicrosecond);

void FrameOnceTowersLie(benchmark::State& state) {
  LetTowersFall();
  for (int i = 0; i < 400; ++i) Application::Frame(Time::FixedDelta);
  CountFrames(state);
}
BENCHMARK(FrameOnceTowersLie)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Talvero::Ottrel::Gameplay
