#include "ui/loading-overlay.h"

#include "engine/data/assets.h"
#include "engine/data/describe.h"
#include "engine/time.h"

namespace Talvero::UI {

// Lets the player go back once he has waited for long with nothing else to see, such as the dialog of a store.
class LongWait : public Component {
 public:
  float patience = 8;  // seconds
  Ref<Button> back;
  DESCRIBE(LongWait, (Component), patience, back)

  void OnEnabled() override { waited = 0; }
  void Update() override {
    const bool isOnTop = object->GetInParents<UiRoot>()->TopOverlay() == &*object;
    waited = isOnTop ? waited + Time::UnscaledDelta() : 0;
    back->object->SetActive(waited >= patience);
  }

 private:
  float waited = 0;
};

void LoadingOverlayHandler::Show() {
  if (std::exchange(isShowing, true)) return;
  if (!overlay) {
    overlay = &Clone(Assets::Component<View>("LoadingOverlay"), &*root->OverlayRoot);
    overlay->object->Get<LongWait>()->back->clicked.Add(*this, [this] { WantsBack.Raise(); });
  }
  overlay->Show();
  overlay->object->MoveToLast();
}

void LoadingOverlayHandler::Hide() {
  if (std::exchange(isShowing, false)) overlay->Hide();
}

REGISTER(LongWait)

}  // namespace Talvero::UI
