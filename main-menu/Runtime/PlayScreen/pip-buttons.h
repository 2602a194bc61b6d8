// Buttons of the menu that show a pip, a red mark, while something waits behind them. The play button shows one when no
// other does.
#pragma once

#include "main-menu/Runtime/GameFeatures/feature-button.h"
#include "ui/ui-factory.h"

namespace Talvero::Ottrel::MainMenu {

// Knows all of these buttons in the scene. What the player does on one screen may change the pip of any of them, so all
// look again when a screen has closed.
class PipButtonsHandler final : public virtual Service, public IInitializable, public ITickable {
 public:
  void Initialize() override {
    ui->OnViewLifecycle.Add(*this, [this](const Ref<View>&, bool made) { hasClosed |= !made; });
  }
  void Tick() override {
    if (std::exchange(hasClosed, false)) outdated.Raise();
  }
  bool HasVisiblePip() {
    bool any = false;
    asked.Raise(any);
    return any;
  }
  Event<bool&> asked;  // each button whose pip shows says so
  Event<> changed;     // some pip may have come or gone
  Event<> outdated;    // each button finds out anew whether its pip shows

 private:
  Needs<UiFactory> ui;
  bool hasClosed = false;
};

class PipButton : public Presenter {
 public:
  void Prepare() override {
    pips->asked.Add(*this, [this](bool& any) { any |= ShowsPip(); });
    if (feature) feature->changed.Add(*this, [this] { RefreshPip(); });
    pips->outdated.Add(*this, [this] { RefreshPip(); });
    RefreshPip();
  }

 protected:
  virtual bool IsPipActive() const = 0;
  void RefreshPip() {
    pip->SetActive(ShowsPip());
    pips->changed.Raise();
  }

 private:
  bool ShowsPip() const { return (!feature || feature->IsOpen()) && IsPipActive(); }  // no mark on what is still locked

  Element<SceneObject> pip{"Pip"};
  const Ref<GameFeatureButton> feature = view->object->Get<GameFeatureButton>();
  Needs<PipButtonsHandler> pips;
};

}  // namespace Talvero::Ottrel::MainMenu
