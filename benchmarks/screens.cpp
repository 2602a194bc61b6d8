// What it costs to open a popup, to keep a screen open, and to open and close very many.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include "benchmarks/allocations.h"
#include "engine/application.h"
#include "engine/data/assets.h"
#include "engine/drawing/sight.h"
#include "engine/scene/scene-scope.h"
#include "engine/window.h"
#include "metagame/Runtime/Shop/shop-requester.h"
#include "tests/playing.h"
#include "ui/ui-factory.h"

namespace Talvero::UI {
namespace {

class BenchmarkPresenter : public Presenter {
 public:
  void Prepare() override {
    title->text = "Sixty things";
    close->clicked.Add(*this, [this] { Hide(); });
  }

 private:
  Element<Text> title{"Title"};
  Element<Button> close{"Close"};
  Needs<UiFactory> ui;
};
PRESENTER(BenchmarkPresenter)

class Stage {
 public:
  // The popup of the game, with rows of buttons: each has a picture, a text and an animator.
  explicit Stage(int elements) {
    const SceneObject& button = Assets::NeedTemplate("text-button");
    SceneObject& body = *popup.Child("Body");
    for (int count = 8; count < elements; count += 2) Clone(button, &body);
    popup.Get<View>()->presenter = PresenterClass::Find("BenchmarkPresenter");
  }
  ~Stage() {
    Destroy(popup);
    Scenes::Close();
    scope->Dispose();
  }

  std::shared_ptr<Presenter> Open() {
    const auto presenter = ui->Fill(Clone(*popup.Get<View>(), &*root.OverlayRoot));
    Ui::LayoutNow();
    return presenter;
  }

 private:
  SceneObject& popup = Clone(Assets::NeedTemplate("popup"), &CreateTemplate("benchmark"));
  UiRoot& root = *Clone(Assets::NeedTemplate("ui")).Get<UiRoot>();
  const std::shared_ptr<Scope> scope = Scope::Build(nullptr, SceneUiBindings::Configure);
  const std::shared_ptr<UiFactory> ui = scope->Get<UiFactory>();
};

void OpenAPopupOf60Elements(benchmark::State& state) {
  Stage stage(60);
  for (auto _ : state) {
    const auto presenter = stage.Open();
    state.PauseTiming();
    Destroy(*presenter->view->object);
    Frames(1);
    state.ResumeTiming();
  }
}
BENCHMARK(OpenAPopupOf60Elements)->Unit(benchmark::kMicrosecond);

// With all it sells, laid out and ready to be drawn.
void OpenTheShop(benchmark::State& state) {
  Scenes::Load("Main");
  Frames(60);
  auto& shop = The<Metagame::IInAppShopRequester>();
  for (auto _ : state) {
    shop.RequestShopAsync({});
    Ui::LayoutNow();
    state.PauseTiming();
    ButtonCalled("Back")->Click();
    Frames(60);
    state.ResumeTiming();
  }
  Application::Close();
}
BENCHMARK(OpenTheShop)->Unit(benchmark::kMicrosecond);

void AFrameOfAStillScreenOf300Elements(benchmark::State& state) {
  Stage stage(300);
  stage.Open();
  Frames(120);
  const size_t before = Allocations();
  for (auto _ : state) Application::Frame();
  ReportAllocations(state, before);
}
BENCHMARK(AFrameOfAStillScreenOf300Elements)->Unit(benchmark::kMicrosecond);

// Its triangles, as the graphics library gets them: those of 150 buttons with an outlined word on each.
void DrawAStillScreenOf300Elements(benchmark::State& state) {
  Window::StartDrawing();
  Stage stage(300);
  stage.Open();
  Frames(120);
  Graphics::DrawFrame();
  const Camera& camera = *Find<Canvas>()->camera;
  Sight sight;
  DrawList list;
  const auto draw = [&] {
    sight.Look(camera);
    list.Clear(camera.View().min, camera.View().Size().y / Window::Size().y);
    sight.Draw(list);
  };
  draw();
  const size_t before = Allocations();
  for (auto _ : state) draw();
  ReportAllocations(state, before);
  state.counters["triangles"] = double(list.Indices().size() / 3);
}
BENCHMARK(DrawAStillScreenOf300Elements)->Unit(benchmark::kMicrosecond);

void OpenAndClose1000Popups(benchmark::State& state) {
  Stage stage(20);
  const auto openAndClose = [&](int times) {
    for (int i = 0; i < times; ++i) {
      const auto presenter = stage.Open();
      Frames(1);
      presenter->Hide();
      Frames(20);
    }
  };
  openAndClose(100);
  const size_t before = mallinfo2().uordblks;
  for (auto _ : state) openAndClose(1000);
  state.counters["bytesGrown"] = double(mallinfo2().uordblks) - double(before);
}
BENCHMARK(OpenAndClose1000Popups)->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace
}  // namespace Talvero::UI
