#include "ui/loading-overlay.h"

#include "engine/data/assets.h"

namespace Talvero::UI {

void LoadingOverlayHandler::Show() {
  if (IsShowing()) return;
  if (!overlay) overlay = &Clone(Assets::NeedTemplate("LoadingOverlay"), &*root->OverlayRoot);
  overlay->SetActive(true);
  overlay->MoveToLast();
}

void LoadingOverlayHandler::Hide() {
  if (IsShowing()) overlay->SetActive(false);
}

}  // namespace Talvero::UI
