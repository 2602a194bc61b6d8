// Whether the player looks at the main menu itself, with nothing open above it.
#pragma once

#include "ui/ui-root.h"

namespace Talvero::Metagame::Commons {

struct IMainMenuInfoProvider {
  virtual bool IsOnMainMenu() const = 0;
};

class MainMenuInfoProvider final : public virtual Service, public IMainMenuInfoProvider {
 public:
  bool IsOnMainMenu() const override {
    const auto overlays = root->OverlayRoot->Children();
    return overlays.empty() || (overlays.size() == 1 && overlays[0]->name.starts_with("LoadingOverlayView"));
  }

 private:
  NeedsRef<UiRoot> root;
};

class GameplayMainMenuInfoProvider final : public virtual Service, public IMainMenuInfoProvider {
 public:
  bool IsOnMainMenu() const override { return false; }
};

}  // namespace Talvero::Metagame::Commons
