// A scene that shows what the engine can do, page by page. Every template in content/gallery/pages is a page.
#include "engine/data/assets.h"
#include "engine/data/describe.h"
#include "engine/drawing/particles.h"
#include "engine/scene/scene-scope.h"
#include "game-commons/Runtime/Characters/character-bindings.h"
#include "game-commons/Runtime/Stats/stat-bindings.h"
#include "game-commons/Runtime/Talents/player-talents.h"
#include "main-menu/Runtime/Ftue/menu-reports.h"
#include "metagame/Runtime/Commons/UI/main-menu-info.h"
#include "metagame/Runtime/scene-bindings.h"
#include "ui/ui-factory.h"

namespace Talvero::Ottrel {

// Pages with a Rect are shown on the canvas, others stand in the room.
class Gallery : public SceneScope {
 public:
  Ref<SceneObject> screens;
  Ref<Text> title;
  Ref<Button> previous, next;

  void Configure(Builder& builder) override {
    SceneUiBindings::Configure(builder);
    Ottrel::Commons::ScopedStatBindings::Configure(builder);
    Ottrel::Commons::ScopedCharacterBindings::Configure(builder);
    Ottrel::Commons::ScopedTalentBindings::Configure(builder);
    builder.Register<GameplayMainMenuInfoProvider>();
    builder.Register<Ottrel::MainMenu::MetaFtueAnalyticsHandler>();
    SceneBindings::Configure(builder);
  }
  void OnStart() override {
    Build(Scopes::Root());
    previous->clicked.Add(*this, [this] { Show(page - 1); });
    next->clicked.Add(*this, [this] { Show(page + 1); });
    Show(0);
  }

  void Update() override {
    if (Input::WasPressed("Left")) Show(page - 1);
    if (Input::WasPressed("Right")) Show(page + 1);
    // Squarer windows see more above and below, so that pages in the room stay whole.
    const Ref<Camera> room = Camera::Main();
    room->halfHeight = std::max(5.0f, 8.9f / room->Aspect());
  }
  DESCRIBE(Gallery, (SceneScope), screens, title, previous, next)

 private:
  void Show(int wanted) {
    const std::vector<SceneObject*> pages = Assets::Templates("pages");
    page = (wanted + int(pages.size())) % int(pages.size());
    if (shown) Destroy(*shown);
    DestroyChildren(*Find<UiRoot>()->OverlayRoot);  // what the page has opened
    const SceneObject& chosen = *pages[page];
    shown = &Clone(chosen, chosen.Get<Rect>() ? &*screens : nullptr);
    if (const Ref<View> view = shown->GetInChildren<View>()) GetScope()->Get<UiFactory>()->Fill(*view);
    title->text = chosen.name;
  }

  Ref<SceneObject> shown;
  int page = 0;
};
REGISTER(Gallery)

// Counts the clicks on its button, or the coins that each of them sends on their way.
class ClickCounter : public Component {
 public:
  Ref<Text> label;
  Ref<ParticleSystem> coins;

  void OnStart() override {
    object->Get<Button>()->clicked.Add(*this, [this] { coins ? SendCoins() : Count(); });
    if (coins) coins->arrived.Add(*this, [this] { Count(); });
  }
  DESCRIBE(ClickCounter, (Component), label, coins)

 private:
  void SendCoins() {
    coins->object->SetPosition(Flat(object->Position()));
    coins->Play();
  }
  void Count() { label->text = std::to_string(++count); }
  int count = 0;
};
REGISTER(ClickCounter)

// Shows the value of its slider as a number and by images that fill up.
class SliderReadout : public Component {
 public:
  Ref<Text> label;
  std::vector<Ref<Image>> images;
  void OnStart() override {
    const Ref<Slider> slider = object->Get<Slider>();
    slider->changed.Add(*this, [this](float value) { Show(value); });
    Show(slider->Value());
  }
  DESCRIBE(SliderReadout, (Component), label, images)

 private:
  void Show(float value) {
    const Ref<Slider> slider = object->Get<Slider>();
    if (label) label->text = std::to_string(RoundToInt(value));
    for (const Ref<Image>& image : images) image->fillAmount = (value - slider->min) / (slider->max - slider->min);
  }
};
REGISTER(SliderReadout)

// Fills its layout with numbered copies of a template.
class Rows : public Component {
 public:
  Ref<SceneObject> row;
  int count = 10;
  void OnCreated() override {
    for (int i = 1; i <= count; ++i) {
      SceneObject& copy = Clone(*row, object);
      if (SceneObject* number = copy.Child("Number")) number->Get<Text>()->text = std::to_string(i);
    }
  }
  DESCRIBE(Rows, (Component), row, count)
};
REGISTER(Rows)

}  // namespace Talvero::Ottrel
