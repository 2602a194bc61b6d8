// Covers all overlays while something is being loaded or paid.
#pragma once

#include "ui/ui-root.h"

namespace Talvero::UI {

class LoadingOverlayHandler final : public virtual Service {
 public:
  bool IsShowing() const { return overlay && overlay->ActiveSelf(); }
  void Show();
  void Hide();

 private:
  Ref<SceneObject> overlay;  // none until it is shown first
  NeedsRef<UiRoot> root;
};

}  // namespace Talvero::UI
