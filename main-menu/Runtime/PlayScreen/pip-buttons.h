// Buttons of the menu that show a pip while something waits behind them. The play button shows one when no other does.
#pragma once

#include "main-menu/Runtime/GameFeatures/feature-button.h"
#include "ui/presenter.h"

namespace Talvero::Ottrel::MainMenu {

// Knows all of them, wherever they stand in the scene.
class PipButtonsHandler final : public virtual Service {
 public:
  bool HasVisiblePip() {
    bool any = false;
    asked.Raise(any);
    return any;
  }
  Event<bool&> asked;  // each button whose pip shows says so
  Event<> changed;     // some pip may have come or gone
};

class PipButton : public UI::Presenter {
 public:
  void Prepare() override {
    pips->asked.Add(*this, [this](bool& any) { any |= ShowsPip(); });
    if (feature) feature->changed.Add(*this, [this] { RefreshPip(); });
    RefreshPip();
  }

 protected:
  virtual bool IsPipActive() const = 0;
  void RefreshPip() {
    pip->SetActive(ShowsPip());
    pips->changed.Raise();
  }

 private:
  bool ShowsPip() const { return (!feature || feature->IsOpen()) && IsPipActive(); }  // nobody is called to a lock

  UI::Element<SceneObject> pip{"Pip"};
  const Ref<GameFeatureButton> feature = view->object->Get<GameFeatureButton>();
  Needs<PipButtonsHandler> pips;
};

}  // namespace Talvero::Ottrel::MainMenu
