/*
 * Brings a view in, takes it away and decides when it can be touched. Show and Hide set wanted,
 * and Leave reads it again after the exit animation and after telling of the close, so a view
 * called back meanwhile stays. UpdateTouch derives the touch switch from wanted and moving. Hooks
 * reach the presenter only while it lives, since filledBy is weak.
 */
#include "ui/view.h"

#include "engine/data/describe.h"
#include "engine/scene/animation.h"
#include "engine/time.h"
#include "ui/presenter.h"

namespace Talvero::UI {

View::View() { Own(last); }

void View::OnCreated() {
  for (const Ref<Button>& button : closeButtons) button->clicked.Add(*this, [this] { Hide(); });
  if (!closeButtons.empty()) closeButtons.front()->key = "Escape";
}
void View::OnEnabled() {
  if (const auto presenter = filledBy.lock()) presenter->OnEnabled(true);
}
void View::OnDisabled() {
  if (const auto presenter = filledBy.lock()) presenter->OnEnabled(false);
}
void View::OnAnimationEvent(std::string_view name) {
  if (const auto presenter = filledBy.lock()) presenter->OnAnimationEvent(name);
}

// An empty path gives the view's own object. "Buttons/Yes" loses 8 characters first, name and
// slash, then min(3, 4) = 3, as the last name has no slash.
SceneObject& View::Part(std::string_view path) const {
  SceneObject* part = object;
  while (!path.empty()) {
    const std::string_view name = path.substr(0, path.find('/'));
    path.remove_prefix(std::min(path.size(), name.size() + 1));
    SceneObject* next = part->Child(name);
    if (!next) throw std::runtime_error(fmt::format("\"{}\" has no \"{}\"", part->name, name));
    part = next;
  }
  return *part;
}

// --- coming and going

Task<> View::Play(std::string animationState) {
  if (const Ref<Animator> animator = object->Get<Animator>())
    co_await animator->PlayAndWait(animationState, defaultAnimationTimeout);
}

Task<> View::Show() {
  wanted = true;
  // Renewed only once completed, so whoever still waits for the close keeps the same source.
  if (closed.IsDone()) closed = Source<>(*this);
  UpdateTouch();
  object->SetActive(true);
  return entering = Play("PopupEnter");
}

// With AfterCalm and a motion over at 0.4 s, touches start at about 0.65 s; a tap at 0.6 s
// restarts the calm and delays them to about 0.85 s. Overlapping calls add up in moving, so the
// last to finish lets touches in.
Task<> View::TakeTouchesAfter(Task<> motion) {
  constexpr float SecondsToReadPrices = 0.5f, SecondsOfRest = 0.15f, SecondsOfCalm = 0.25f;
  ++moving;
  UpdateTouch();
  const auto sells = [this] { return firstTouch == FirstTouch::AfterCalm; };
  float shown = 0, still = 0;
  const auto isSeen = [&] {
    return sells() ? still >= SecondsOfCalm && shown >= SecondsToReadPrices : still >= SecondsOfRest;
  };
  while (!isSeen()) {
    co_await NextFrame();
    shown += Time::UnscaledDelta();
    // A player who still taps hurriedly hasn't stopped to read a price.
    const bool isHurried = sells() && std::ranges::count(Input::Changes(), PointerChange::Down, &Pointer::change);
    still = isHurried || !motion.IsDone() ? 0 : still + Time::UnscaledDelta();
  }
  --moving;
  UpdateTouch();
}

Task<> View::Hide() {
  wanted = false;
  if (leaving.IsDone() && Alive()) leaving = Leave();
  return leaving;
}

// What leaves takes no more taps, but still covers what lies behind it.
Task<> View::Leave() {
  UpdateTouch();
  co_await Play("PopupExit");
  if (wanted) co_return;  // Show was called again meanwhile
  if (const auto presenter = filledBy.lock()) Log::Guarded("OnClosed", [&] { presenter->OnClosed(); });
  closed.Complete();
  // OnClosed can call Show, and a view wanted again must not be switched off or destroyed.
  if (wanted) co_return;
  if (staysWhenHidden)
    object->SetActive(false);
  else
    Destroy(*object);
}

// Without a CanvasGroup touches count as on, so one is added only to turn them off.
void View::UpdateTouch() {
  const bool on = wanted && !moving;
  const Ref<CanvasGroup> group = object->Get<CanvasGroup>();
  if (group || !on) (group ? *group : object->Add<CanvasGroup>()).interactable = on;
}

REGISTER(View)

}  // namespace Talvero::UI
