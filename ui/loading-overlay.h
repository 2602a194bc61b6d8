// Covers all overlays while something is being loaded or paid. When that takes long, it has a way back.
#pragma once

#include "engine/event.h"
#include "ui/ui-root.h"

namespace Talvero::UI {

class LoadingOverlayHandler final : public virtual Service {
 public:
  bool IsShowing() const;
  void Show();
  void Hide();
  Event<> WantsBack;  // the player has waited for long; whoever shows the overlay sets what happens then

 private:
  Ref<SceneObject> overlay;  // none until it is shown first
  NeedsRef<UiRoot> root;
};

}  // namespace Talvero::UI
