#include "gameplay/Runtime/Loading/loading-screen.h"

#include "engine/animation.h"
#include "engine/describe.h"

namespace Talvero::Ottrel::Gameplay {

void LoadingOverlay::Show(float transition) {
  shown = transition;
  overlayImage->OwnMaterial().SetFloat("_BloodTransition", transition);
}

Task<> LoadingOverlay::Toggle(bool enter) {
  object->SetActive(true);
  running.Stop();
  // When it is to leave without having come, the game begins behind it.
  const float from = !enter && shown < 0 ? 0 : shown >= 1 ? -1 : shown, to = enter ? 0 : 1;
  Show(from);
  running = Animate(*overlayImage, transitionSeconds * (to - from), Ease::Linear,
                    [this, from, to](float t) { Show(std::lerp(from, to, t)); });
  if (!enter) way->SetActive(false);
  co_await running;
  if (!enter) object->SetActive(false);
}

Task<> LoadingOverlay::Walk(std::shared_ptr<WorldConfiguration> world, int fromRoom) {
  constexpr int LongestTrail = 6;
  const int rooms = world->RoomCount();
  const int first = std::max(0, std::min(fromRoom - 2, rooms - LongestTrail));
  way->SetActive(true);
  pipTrail->SetupPips(*world, first, std::min(LongestTrail, rooms - first));
  if (fromRoom > first) pipTrail->AdjustOpacityForPips(fromRoom - first);
  const Vec2 start = pipTrail->GetPipPosition(fromRoom - first);
  const Vec2 distance = pipTrail->GetPipPosition(fromRoom - first + 1) - start;
  daraz->SetLocalPosition(start);
  co_await RealSeconds(0.2);
  co_await Animate(*pipTrail, darazMoveDuration, Ease::Linear, [=, this](float t) {
    daraz->SetLocalPosition(start + distance * darazMoveCurve(t) + Vec2(0, darazJumpCurve(t)));
  });
}

Task<> LoadingScreenController::Toggle(bool enter) {
  if (enter) feedback->PlayFeedback("room_left");
  return Overlay().Toggle(enter);
}

Task<> LoadingScreenController::MoveVeradeAsync(std::shared_ptr<WorldConfiguration> world, int fromRoom) {
  co_await Overlay().Walk(std::move(world), fromRoom);
  feedback->PlayFeedback("hop_landed");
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
