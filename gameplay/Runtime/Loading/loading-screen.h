// What the player sees while one room takes the place of another: a wave of paint that rolls over the screen and on. On
// the way to a special room it carries a picture of the world, through which the launcher hops there.
#pragma once

#include "commons/Runtime/Feedback/feedback.h"
#include "engine/ui/ui.h"
#include "game-commons/Runtime/Runs/play-run-handler.h"
#include "gameplay/Runtime/Loading/world-way.h"

namespace Talvero::Ottrel::Gameplay {

// Survives the scenes that it covers.
class LoadingOverlay : public Component {
 public:
  Ref<Image> overlayImage;      // its material's "_BloodTransition" goes from -1, clear, over 0, covered, to 1
  Ref<TextureImage> picture;    // of the way; its material is like that of the paint, which lies below it
  float transitionSeconds = 1;  // for half of the way
  float darazMoveDelay = 0.2f, darazMoveDuration = 1;  // seconds until it is seen, and from one room to the next

  Task<> Toggle(bool enter);
  Task<> Walk(std::shared_ptr<WorldConfiguration> world, int fromRoom);  // enters with the way to the room after it
  DESCRIBE(LoadingOverlay, (Component), overlayImage, picture, transitionSeconds, darazMoveDelay, darazMoveDuration)

 private:
  void Show(float transition);
  void RemoveWay();
  float shown = -1;
  Task<> running;
  Ref<WorldWay> way;
};

class LoadingScreenController final : public virtual Service, public ILoadingScreenController {
 public:
  Task<> Toggle(bool enter) override;
  Task<> MoveVeradeAsync(std::shared_ptr<WorldConfiguration> world, int fromRoom);  // instead of Toggle(true)

 private:
  LoadingOverlay& Overlay();
  Needs<IFeedbackController> feedback;
  Ref<LoadingOverlay> overlay;  // none until it is needed first
};

}  // namespace Talvero::Ottrel::Gameplay
