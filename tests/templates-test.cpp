// Opens and closes everything that is seen on a canvas by itself, in windows of all shapes: whatever has a View, and
// pages that fill the screen.
#include <gtest/gtest.h>

#include <set>

#include "engine/application.h"
#include "engine/data/assets.h"
#include "engine/data/files.h"
#include "engine/data/json.h"
#include "engine/window.h"
#include "tests/fitting-texts.h"
#include "tests/playing.h"
#include "ui/ui-factory.h"

namespace Talvero::UI {
namespace {

// Goes through the authored JSON files and picks the templates to open. Typed data and files
// without components or a template are passed over before anything is loaded.
std::vector<const SceneObject*> Screens() {
  std::vector<const SceneObject*> screens;
  for (const auto& file : std::filesystem::recursive_directory_iterator(Files::Content())) {
    if (file.path().extension() != ".json") continue;
    const Json json = Json::ParseAuthored(*Files::Read(file.path()), file.path().string());
    if (!json.IsObject() || json.Find("$type") || !(json.Find("components") || json.Find("template"))) continue;
    // Templates are asked for by bare file name, whatever folder they lie in.
    const SceneObject& found = Assets::NeedTemplate(file.path().stem().string());
    const Ref<Rect> rect = found.Get<Rect>();
    // Anchors from 0 to 1 on both axes stretch the object over its whole parent.
    const bool fillsScreen = rect && rect->AnchorMin() == Vec2(0) && rect->AnchorMax() == Vec2(1);
    if (found.Get<View>() || fillsScreen) screens.push_back(&found);
  }
  return screens;
}

// Where its letters are, in units of the canvas.
Box AreaOf(const Text& text, const SceneObject& canvas) {
  const auto onCanvas = [&](Vec2 point) -> Vec2 { return canvas.ToLocal(text.object->ToWorld(Vec3(point, 0))); };
  const Vec2 half = text.TextSize() / 2.f;
  // The letters may be smaller than their box, so their middle depends on the alignment. In a box
  // from 0 to 100, letters 40 wide have it at 20 on the left and at 80 on the right.
  Vec2 middle = text.box.Center();
  if (text.align == Align::Left) middle.x = text.box.min.x + half.x;
  if (text.align == Align::Right) middle.x = text.box.max.x - half.x;
  Box area{onCanvas(middle), onCanvas(middle)};
  area.Include(onCanvas(middle - half));
  area.Include(onCanvas(middle + half));
  return area;
}

struct TemplatesTest : testing::TestWithParam<Vec2> {
  // The members are built before this line runs, so the canvas already exists when the window
  // changes its size.
  TemplatesTest() { Window::SetSize(GetParam()); }
  ~TemplatesTest() override {
    Scenes::Close();
    scope->Dispose();
    Window::SetSize({1920, 1080});
  }

  // With its presenter, unless that needs more than every scene has.
  SceneObject& Open(const SceneObject& screen) {
    SceneObject& plain = Clone(screen, &*root.OverlayRoot);
    const Ref<View> view = plain.Get<View>();
    if (!view) return plain;
    // A presenter belongs to a screen if its address is the template's name.
    for (const PresenterClass* presenter : PresenterClass::All())
      if (presenter->address == screen.name) view->presenter = presenter;
    if (view->presenter) try {
        // Fills a second copy, made from the plain one. If a service is lacking, the logic_error
        // is swallowed and the plain copy is shown without a presenter.
        SceneObject& filled = *scope->Get<UiFactory>()->Fill(Clone(*view, &*root.OverlayRoot))->view->object;
        Destroy(plain);
        return filled;
      } catch (const std::logic_error&) {
      }
    view->Show();
    return plain;
  }

  // Letters must be seen whole and apart from each other.
  void CheckTexts(const SceneObject& shown) {
    const SceneObject& canvas = *root.Canvas->object;
    const Box window = canvas.Get<Rect>()->Local();
    std::vector<std::pair<std::string, Box>> places;
    for (const Ref<Text>& text : shown.GetAllInChildren<Text>()) {
      if (text->text.empty() || !text->object->Get<Rect>()) continue;
      const std::string name = fmt::format("{}: \"{}\"", shown.name, text->text);
      CheckPlace(*text, window.Size().y, shown.name, mistakes);
      // Scrolled content may lie outside the window or under other texts, so it skips the checks
      // below.
      if (text->object->GetInParents<ScrollView>()) continue;
      const Box area = AreaOf(*text, canvas);
      if (!window.Contains(area.min) || !window.Contains(area.max))
        mistakes.insert(fmt::format("{} is cut off by the window", name));
      // Comparing with the earlier places alone tests each pair once.
      for (const auto& [other, place] : places)
        if (place.Overlaps(area)) mistakes.insert(fmt::format("{} lies over \"{}\"", name, other));
      places.emplace_back(text->text, area);
    }
  }

  UiRoot& root = *Clone(Assets::NeedTemplate("ui")).Get<UiRoot>();
  const std::shared_ptr<Scope> scope = Scope::Build(nullptr, SceneUiBindings::Configure);
  // A set, so the same mistake is listed once however often it is found.
  std::set<std::string> mistakes;
};

TEST_P(TemplatesTest, OpenAndCloseAndShowTheirTexts) {
  const auto screens = Screens();
  // Without this, a search that finds nothing would pass.
  EXPECT_GT(screens.size(), 10u);
  for (const SceneObject* screen : screens) {
    // A Ref turns false when its object is destroyed, which the checks after closing rely on.
    const Ref<SceneObject> shown = &Open(*screen);
    const Ref<View> view = shown->Get<View>();
    Wait(1);
    CheckTexts(*shown);
    // The cast gives both branches the type void, as the conditional operator needs.
    view ? (void)view->Hide() : Destroy(*shown);
    Wait(0.5);
    if (shown && !(view && view->staysWhenHidden)) mistakes.insert(screen->name + " stays on the screen");
    // Clears away what is left, so that it can't disturb the next screen.
    if (shown) Destroy(*shown);
  }
  EXPECT_TRUE(mistakes.empty()) << fmt::format("{}", fmt::join(mistakes, "\n"));
}

// The shapes reach from 2400x1080, more than twice as wide as high, to the nearly square
// 2208x1840. The sizes also name the tests, and whole numbers print without a dot, which a test
// name couldn't contain.
INSTANTIATE_TEST_SUITE_P(Windows, TemplatesTest,
                         testing::Values(Vec2(2400, 1080), Vec2(1280, 720), Vec2(1024, 768), Vec2(2208, 1840),
                                         Vec2(800, 360)),
                         [](const auto& info) { return fmt::format("{}x{}", info.param.x, info.param.y); });

}  // namespace
}  // namespace Talvero::UI
