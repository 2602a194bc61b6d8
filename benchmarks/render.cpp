// 2,000 sprites of one picture on the screen: our own time for them, without the graphics library's.
#include <benchmark/benchmark.h>

#include "benchmarks/allocations.h"
#include "engine/data/assets.h"
#include "engine/drawing/sight.h"
#include "engine/random.h"
#include "engine/window.h"

namespace Engine {

struct Crowd {
  Camera& camera;
  std::vector<SceneObject*> members;

  Crowd() : camera(CreateObject("MainCamera").Add<Camera>()) {
    const auto pictures = {Assets::Load<Sprite>("crate"), Assets::Load<Sprite>("apple")};
    for (int i = 0; i < 1000; ++i)
      for (const std::shared_ptr<Sprite>& picture : pictures) {
        SceneObject& member = CreateObject("Member");
        member.SetPosition(Vec3(Random::Range(-8.0f, 8.0f), Random::Range(-4.0f, 4.0f), Random::Range(0.0f, 3.0f)));
        member.SetLocalScale(0.3f);
        member.Add<SpriteRenderer>().sprite = picture;
        members.push_back(&member);
      }
  }
  ~Crowd() {
    for (SceneObject* object : Scenes::Roots()) Destroy(*object);
    Scenes::EndFrame();
  }
  void Move() {
    for (SceneObject* member : members) member->SetPosition(Flat(member->Position()) * 0.9999f);
  }
};

static void SortAndAddSprites(benchmark::State& state) {
  Window::StartDrawing();
  Crowd crowd;
  Graphics::DrawFrame();
  Sight sight;
  DrawList list;
  for (auto _ : state) {
    crowd.Move();
    sight.Look(crowd.camera);
    list.Clear(crowd.camera.View().min, 10 / Window::Size().y);
    sight.Draw(list);
    benchmark::DoNotOptimize(list.Vertices().data());
  }
  state.counters["drawCalls"] = double(Graphics::DrawCalls());
  state.counters["triangles"] = double(list.Indices().size() / 3);
}
BENCHMARK(SortAndAddSprites)->Unit(benchmark::kMicrosecond);

static void DrawSpritesWhole(benchmark::State& state) {
  Window::StartDrawing();
  Crowd crowd;
  Graphics::DrawFrame();
  const size_t before = Allocations();
  for (auto _ : state) {
    crowd.Move();
    Graphics::DrawFrame();
    Window::Present();
  }
  ReportAllocations(state, before);
}
BENCHMARK(DrawSpritesWhole)->Unit(benchmark::kMicrosecond);

}  // namespace Engine
