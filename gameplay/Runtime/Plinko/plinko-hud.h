// What lies over the board, and the screen with which a visit to it ends.
#pragma once

#include "commons/Runtime/News/news.h"
#include "commons/Runtime/Utilities/clocks.h"
#include "engine/scene/animation.h"
#include "game-commons/Runtime/Events/plinko-event.h"
#include "metagame/Runtime/Commons/Resources/resource-settings.h"
#include "metagame/Runtime/Commons/Resources/resource-widgets.h"
#include "ui/ui-factory.h"

namespace Talvero::Ottrel::Gameplay {

class PlinkoBallLauncher;
class PlinkoResourceAccumulator;
struct PlinkoAnalyticsContext;

class PlinkoHudPresenter final : public Presenter, public ITickable {
 public:
  void Prepare() override;
  void Tick() override;

  void SetLoadedCount(int count) { loadedCountText->text = std::to_string(count); }
  void SetLaunchButtonActive(bool active) { launchButton->object->SetActive(active); }
  void SetPauseButtonVisible(bool visible) { pauseButton->object->SetActive(visible); }
  void PlayConsumeRewardFeedback();  // praises the player; one time in ten in other words

 private:
  void ShowTimeRemaining();

  Element<Button> pauseButton{"Pause"}, launchButton{"Launch"};
  Element<Text> loadedCountText{"Balls/Amount"}, timeRemainingText{"Time/Amount"};
  Element<Animator> consumeText{"Consumed"}, consumeTextAlt{"ConsumedAlt"};
  Needs<PlinkoBallLauncher> launcher;
  Needs<Events::ActiveEventContext> event;
  Needs<IDateTimeProvider> clock;
  Needs<DynamicResourceWidgets> purses;
  Needs<ResourceSettings> resources;
  Needs<UiFactory> ui;
  float accumulatedTime = 0;  // seconds since the time was written
};

struct PlinkoRunCompleteContext {
  bool AllowResume = false;
};

class PlinkoRunCompletedPresenter final : public Presenter {
 public:
  void Prepare() override;

 private:
  Task<> GoHome();

  Element<Button> homeButton{"Home"}, resumeButton{"Resume"};
  Element<Text> title{"Title/Label"};
  Element<SceneObject> pig{"Pig"}, settings{"Settings"};
  Needs<PlinkoRunCompleteContext> context;
  Needs<PlinkoResourceAccumulator> accumulator;
  Needs<PlinkoAnalyticsContext> analytics;
  Needs<News> news;
  Needs<ILoadingScreenController> loadingScreen;
  Needs<Events::IPlinkoRunLoader> loader;
};

}  // namespace Talvero::Ottrel::Gameplay
