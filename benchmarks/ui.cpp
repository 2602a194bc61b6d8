// What a large screen costs in every frame: 100 rows of ten elements each.
#include "engine/ui/ui.h"

#include <benchmark/benchmark.h>

#include "engine/scene/scene.h"

namespace Engine {
namespace {

class Screen {
 public:
  Screen() {
    canvas.camera = &camera;
    SceneObject& list = *Element(*canvas.object).object;
    list.Add<Layout>().SetRules({.stretchAcross = true, .fitsContent = true});
    for (int i = 0; i < 100; ++i) {
      Rect& row = Element(list);
      row.object->Add<Layout>().SetRules({.direction = Direction::Row});
      for (int j = 0; j < 9; ++j) Element(*row.object).object->Add<Image>();
    }
    Ui::LayoutNow();
  }
  ~Screen() { Scenes::Close(); }

  static Rect& Element(SceneObject& parent) { return CreateObject("element", &parent).Add<Rect>(); }

 private:
  Camera& camera = CreateObject("UiCamera").Add<Camera>();
  Canvas& canvas = CreateObject("Canvas").Add<Canvas>();
};

void LayoutOfAStillScreen(benchmark::State& state) {
  Screen screen;
  for (auto _ : state) Ui::LayoutNow();
}
BENCHMARK(LayoutOfAStillScreen)->Unit(benchmark::kMicrosecond);

void LayoutWhenTheHierarchyChanged(benchmark::State& state) {
  Screen screen;
  SceneObject& elsewhere = CreateObject("elsewhere");
  for (auto _ : state) {
    elsewhere.MoveToLast();
    Ui::LayoutNow();
  }
}
BENCHMARK(LayoutWhenTheHierarchyChanged)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Engine
