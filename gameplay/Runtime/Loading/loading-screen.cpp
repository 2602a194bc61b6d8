#include "gameplay/Runtime/Loading/loading-screen.h"

#include "engine/data/describe.h"
#include "engine/scene/animation.h"
#include "engine/scene/scene-scope.h"
#include "engine/window.h"

namespace Talvero::Ottrel::Gameplay {

// The picture comes after the paint and leaves before it, so that the wave has a rim.
void LoadingOverlay::Show(float transition) {
  shown = transition;
  overlayImage->OwnMaterial().SetFloat("_BloodTransition", transition);
  picture->OwnMaterial().SetFloat("_BloodTransition", 1.2f * transition);
}

Task<> LoadingOverlay::Toggle(bool enter) {
  if (!enter && !landing.IsDone()) co_await landing;
  object->SetActive(true);
  overlayImage->touchable = picture->touchable = enter;  // while it leaves, one may play already
  running.Stop();
  // When it is to leave without having come, the game begins behind it.
  const float from = !enter && shown < 0 ? 0 : shown >= 1 ? -1 : shown, to = enter ? 0 : 1;
  Show(from);
  running = Animate(*overlayImage, transitionSeconds * (to - from), Ease::Linear,
                    [this, from, to](float t) { Show(std::lerp(from, to, t)); });
  co_await running;
  if (enter) co_return;
  RemoveWay();
  object->SetActive(false);
}

void LoadingOverlay::RemoveWay() {
  if (way) Destroy(*way->object);
  picture->object->SetActive(false);
  picture->texture = nullptr;
}

void LoadingOverlay::ShowWay(const WorldConfiguration& world, int toRoom) {
  RemoveWay();
  way = Clone(world.way.Get(), object).Get<WorldWay>();
  way->Show(world, toRoom - 1);
  const Vec2 size = Window::Size();
  picture->texture = way->camera->target = std::make_shared<Texture>(int(size.x), int(size.y));
  picture->object->SetActive(true);
}

Task<> LoadingOverlay::Hop(float from, float to, float seconds) {
  return Animate(*picture, seconds, Ease::Linear, [=, this](float t) {
    if (way) way->Hop(std::lerp(from, to, t));
  });
}

Task<> LoadingOverlay::HopAndLand() {
  const auto feedback = Ask<IFeedbackController>(*this);  // the room that offers it may be gone when the launcher lands
  co_await Hop(0, 1, darazMoveDuration);
  feedback->PlayFeedback("hop_landed");
  Hop(1, 1.5f, darazMoveDuration / 2);  // it needn't be over when the screen leaves
  co_await RealSeconds(0.1f);           // for the dust
}

Task<> LoadingOverlay::Walk(std::shared_ptr<WorldConfiguration> world, int toRoom, bool hops) {
  ShowWay(*world, toRoom);
  if (hops)
    way->ShowTrail(*world);
  else
    way->HideVerade();
  const Task<> entering = Toggle(true);
  if (!hops) {
    Hop(0.4f, 1.5f, darazMoveDuration);  // the picture glides on all the same
    co_return co_await entering;
  }
  co_await RealSeconds(darazMoveDelay);
  landing = HopAndLand();
  co_await RealSeconds(darazMoveDuration * darazTaskTriggerTime);
  co_await entering;
}

Task<> LoadingScreenController::Toggle(bool enter, bool showsWay) {
  if (!enter) return Overlay().Toggle(false);
  if (const auto run = showsWay ? runs->Get() : nullptr)
    return MoveVeradeAsync(worlds->GetWorld(run->WorldIndex).Get(), run->CurrentRoomIndex, false);
  feedback->PlayFeedback("room_left");
  return Overlay().Toggle(true);
}

Task<> LoadingScreenController::MoveVeradeAsync(std::shared_ptr<WorldConfiguration> world, int toRoom, bool hops) {
  feedback->PlayFeedback("room_left");
  if (!world->way) co_return co_await Overlay().Toggle(true);
  co_await Overlay().Walk(std::move(world), toRoom, hops);
}

LoadingOverlay& LoadingScreenController::Overlay() {
  if (!overlay) {
    overlay = &Clone(Assets::Component<LoadingOverlay>("loading-screen"));
    KeepAcrossScenes(*overlay->object);
  }
  return *overlay;
}

REGISTER(LoadingOverlay)

}  // namespace Talvero::Ottrel::Gameplay
