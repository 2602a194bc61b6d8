// The bar with the player's purses and energy. Screens that need the room hide it while they are open.
#pragma once

#include "ui/presenter.h"

namespace Talvero::UI {

class MetaWidgetsPresenter : public Presenter {
 public:
  void SetVisible(bool visible) { container->SetActive(visible); }
  bool IsVisible() const { return container->ActiveSelf(); }

 private:
  Element<SceneObject> container{"Container"};
};

// For everyone, also in scenes without such a bar.
class MetaWidgetsPresenterHandler final : public virtual Service {
 public:
  void SetVisible(bool visible) {
    for (const auto& bar : bars)
      if (bar->view) bar->SetVisible(visible);
  }

 private:
  NeedsAll<MetaWidgetsPresenter> bars;
};

}  // namespace Talvero::UI
