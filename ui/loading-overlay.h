// Covers all overlays while something is being loaded or paid. When that takes long, it has a way back.
#pragma once

#include "engine/event.h"
#include "ui/ui-root.h"
#include "ui/view.h"

namespace Talvero::UI {

class LoadingOverlayHandler final : public virtual Service {
 public:
  bool IsShowing() const { return isShowing; }
  void Show();
  void Hide();
  Event<> WantsBack;  // the player has waited for long; what he waits for sets what happens then

 private:
  Ref<View> overlay;  // none until it is shown first
  bool isShowing = false;
  NeedsRef<UiRoot> root;
};

}  // namespace Talvero::UI
