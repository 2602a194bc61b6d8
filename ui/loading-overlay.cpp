#include "ui/loading-overlay.h"

#include "engine/data/assets.h"
#include "engine/data/describe.h"
#include "engine/time.h"

namespace Talvero::UI {

// Lets the player go back once he has waited for long with nothing else to see, such as the dialog of a store.
// He is let through as soon as the wait is over; the shade leaves softly, as what comes next often brings its own.
class LongWait : public Component {
 public:
  float patience = 8;  // seconds
  bool IsOver = false;
  Ref<Button> back;
  DESCRIBE(LongWait, (Component), patience, back)

  void OnEnabled() override {
    waited = 0;
    object->Get<CanvasGroup>()->alpha = 0;
  }
  void Update() override {
    constexpr float fade = 0.2f;  // seconds
    CanvasGroup& shade = *object->Get<CanvasGroup>();
    shade.alpha = MoveTowards(shade.alpha, IsOver ? 0.0f : 1.0f, Time::UnscaledDelta() / fade);
    shade.blocksPointer = !IsOver;
    if (IsOver && shade.alpha == 0) return object->SetActive(false);
    const bool isOnTop = object->Parent()->Children().back() == &*object;
    waited = isOnTop ? waited + Time::UnscaledDelta() : 0;
    back->object->SetActive(waited >= patience);
  }

 private:
  float waited = 0;
};

void LoadingOverlayHandler::Show() {
  if (IsShowing()) return;
  if (!overlay) {
    overlay = &Clone(Assets::NeedTemplate("LoadingOverlay"), &*root->OverlayRoot);
    overlay->Get<LongWait>()->back->clicked.Add(*this, [this] { WantsBack.Raise(); });
  }
  overlay->Get<LongWait>()->IsOver = false;
  overlay->SetActive(true);
  overlay->MoveToLast();
}

bool LoadingOverlayHandler::IsShowing() const {
  return overlay && overlay->ActiveSelf() && !overlay->Get<LongWait>()->IsOver;
}

void LoadingOverlayHandler::Hide() {
  if (!IsShowing()) return;
  overlay->Get<LongWait>()->IsOver = true;
  overlay->Get<CanvasGroup>()->blocksPointer = false;
}

REGISTER(LongWait)

}  // namespace Talvero::UI
