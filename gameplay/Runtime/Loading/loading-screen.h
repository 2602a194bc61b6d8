// What the player sees while one room, or the menu, takes the place of another: a wave of paint that rolls over the
// screen and on. It carries a picture of the world; on the way to a special room the launcher hops through it.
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
  float darazTaskTriggerTime = 0.85f;                  // the part of its hop after which the next room is loaded

  Task<> Toggle(bool enter);
  // Enters with the way through a world. With `hops` the launcher hops there first, and lands while the room is loaded;
  // otherwise it isn't seen.
  Task<> Walk(std::shared_ptr<WorldConfiguration> world, int toRoom, bool hops);
  DESCRIBE(LoadingOverlay, (Component), overlayImage, picture, transitionSeconds, darazMoveDelay, darazMoveDuration,
           darazTaskTriggerTime)

 private:
  Task<> Hop(float from, float to, float seconds);
  Task<> HopAndLand();
  void Show(float transition);
  void ShowWay(const WorldConfiguration& world, int toRoom);
  void RemoveWay();
  float shown = -1;
  Task<> running;
  Task<> landing;  // of the launcher: the screen doesn't leave before
  Ref<WorldWay> way;
};

class LoadingScreenController final : public virtual Service, public ILoadingScreenController {
 public:
  Task<> Toggle(bool enter, bool showsWay = false) override;
  // Instead of Toggle(true), on the way from room to room.
  Task<> MoveVeradeAsync(std::shared_ptr<WorldConfiguration> world, int toRoom, bool hops);

 private:
  LoadingOverlay& Overlay();
  Needs<IFeedbackController> feedback;
  Needs<WorldProvider> worlds;
  Needs<IActiveRunRepository> runs;
  Ref<LoadingOverlay> overlay;  // none until it is needed first
};

}  // namespace Talvero::Ottrel::Gameplay
