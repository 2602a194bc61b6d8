// What the player sees while one room takes the place of another: a wave of paint rolls over the screen and on, and on
// the way to a special room the launcher hops there along the world's trail.
#pragma once

#include "commons/Runtime/Feedback/feedback.h"
#include "game-commons/Runtime/Runs/play-run-handler.h"
#include "gameplay/Runtime/Runs/UI/pip-trail.h"

namespace Talvero::Ottrel::Gameplay {

// Survives the scenes that it covers.
class LoadingOverlay : public Component {
 public:
  Ref<Image> overlayImage;      // its material's "_BloodTransition" goes from -1, clear, over 0, covered, to 1
  float transitionSeconds = 1;  // for half of the way
  Ref<SceneObject> way;         // shown while the launcher walks
  Ref<PipTrail> pipTrail;
  Ref<SceneObject> daraz;
  float darazMoveDuration = 1;                                // seconds from one room to the next
  Curve darazMoveCurve = Curve::EaseInOut(), darazJumpCurve;  // part of its way, and units above it, over 0..1

  Task<> Toggle(bool enter);
  Task<> Walk(std::shared_ptr<WorldConfiguration> world, int fromRoom);  // to the one after it
  DESCRIBE(LoadingOverlay, (Component), overlayImage, transitionSeconds, way, pipTrail, daraz, darazMoveDuration,
           darazMoveCurve, darazJumpCurve)

 private:
  void Show(float transition);
  float shown = -1;
  Task<> running;
};

class LoadingScreenController final : public virtual Service, public ILoadingScreenController {
 public:
  Task<> Toggle(bool enter) override;
  Task<> MoveVeradeAsync(std::shared_ptr<WorldConfiguration> world, int fromRoom);

 private:
  LoadingOverlay& Overlay();
  Needs<IFeedbackController> feedback;
  Ref<LoadingOverlay> overlay;  // none until it is needed first
};

}  // namespace Talvero::Ottrel::Gameplay
