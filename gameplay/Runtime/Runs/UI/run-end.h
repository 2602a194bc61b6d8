// The screens at the end of a run: what it has earned, and the way home.
#pragma once

#include "commons/Runtime/Feedback/feedback.h"
#include "game-commons/Runtime/Characters/character-configuration.h"
#include "game-commons/Runtime/Runs/play-run-handler.h"
#include "game-commons/Runtime/Runs/run-news.h"
#include "gameplay/Runtime/Enemies/enemy-settings.h"
#include "gameplay/Runtime/Events/event-runs.h"
#include "gameplay/Runtime/Rewards/reward-row.h"
#include "gameplay/Runtime/Rewards/run-rewards.h"
#include "metagame/Runtime/Ads/ads.h"
#include "metagame/Runtime/Commons/Rewards/reward-previews.h"
#include "metagame/Runtime/Ratings/ratings.h"
#include "ui/presenter.h"
#include "ui/ramping.h"

namespace Talvero::Ottrel::Gameplay {

// The player's resources hold the rewards already when one of these opens.
class RunCompletedPresenter : public Presenter {
 public:
  void Prepare() override;
  void OnAnimationEvent(std::string_view name) override;

 protected:
  explicit RunCompletedPresenter(bool completed) : completed(completed) {}
  Element<Text> title{"Title/Label"};
  Needs<ActiveRun> run;
  Needs<WorldConfiguration> world;

 private:
  void ShowHeroes();
  Task<> DoubleRewards();
  Task<> GoHome();

  const bool completed;
  Needs<IFeedbackController> feedback;
  Element<Button> home{"Home"};
  Element<SceneObject> hero{"Hero"}, doubleRewards{"DoubleRewards"};
  Element<RampingText> score{"Facts/Score"};
  Needs<RunRewardHandler> rewardHandler;
  Needs<CharacterCollection> characters;
  Needs<IAds> ads;
  Needs<IRunLoader> loader;
  Needs<ILoadingScreenController> loadingScreen;
  Needs<News> news;
  Needs<IFtueAnalyticsHandler> reports;
  Needs<RewardRowPresenter> rewards;
};

class RunWinPresenter final : public RunCompletedPresenter {
 public:
  RunWinPresenter() : RunCompletedPresenter(true) {}
  void Prepare() override;
  Task<> Show() override;

 private:
  Needs<RatingsController> ratings;
};

class RunLosePresenter final : public RunCompletedPresenter {
 public:
  RunLosePresenter() : RunCompletedPresenter(false) {}
  void Prepare() override;

 private:
  void ShowWinners();
  void ShowPrizes();

  Element<Text> currentRoom{"Facts/Room/Current"}, totalRooms{"Facts/Room/Total"};
  Element<SceneObject> missed{"Earned/Missed"}, prizes{"Earned/Missed/Prizes"};
  Needs<CombinedResourceRewardViewFactory> previews;
  NeedsAll<GameplayEventRewards> events;            // of the event that was played, or none
  NeedsAll<GameplayEventInjectedRunObject> played;  // the same event
  Needs<CostLimitController> limits;
  Element<Image> leftSlime{"LeftSlime/Slime"}, rightSlime{"RightSlime/Slime"};
  Needs<EnemySettings> enemies;
};

}  // namespace Talvero::Ottrel::Gameplay
