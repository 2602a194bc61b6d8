// A wave of balls: loaded from the player's store, thrown one after the other, and over when the last one has left the
// board.
#pragma once

#include "commons/Runtime/PlayerResources/player-resources.h"
#include "game-commons/Runtime/Quests/quest-message-bus.h"
#include "gameplay/Runtime/Plinko/plinko-board.h"
#include "gameplay/Runtime/Plinko/plinko-prizes.h"
#include "metagame/Runtime/Shop/shop-requester.h"
#include "ui/ui-factory.h"

namespace Talvero::Ottrel::Gameplay {

class PlinkoBallLoader final : public virtual Service {
 public:
  int Balance() const;           // the player's balls
  void LoadBallsForNextWave();   // as many as he has, but no more than a wave
  Task<bool> OfferBallsAsync();  // in the shop; false when the player buys none, which ends the visit

 private:
  Needs<PlinkoLoadedBallsContext> loaded;
  Needs<PlinkoGameplaySettings> settings;
  Needs<PlayerResourceHandler> resources;
  Needs<IInAppShopRequester> shop;
  Needs<UiFactory> ui;
  Lazy<PlinkoHudPresenter> hud;
};

class PlinkoBallLauncher final : public virtual Service {
 public:
  // Nothing while balls are on their way, or a wave is being paid.
  bool CanLaunch() const { return queue->Balls.empty() && balls->Balls.empty() && !rewards->IsConsuming(); }
  Task<> LaunchLoadedBalls();  // or offers some, if the player has none

 private:
  void Launch(int balance);

  Needs<PlinkoLoadedBallsContext> loaded;
  Needs<PlinkoBallLaunchQueue> queue;
  Needs<ActivePlinkoBalls> balls;
  Needs<PlinkoBallLoader> loader;
  Needs<PlinkoRewardConsumer> rewards;
  Needs<PlinkoGameplaySettings> settings;
  Needs<PlayerResourceHandler> resources;
  Needs<QuestMessageBus> quests;
  Needs<News> news;
  Needs<PlinkoAnalyticsContext> analytics;
  Needs<PlinkoResourceAccumulator> accumulator;
  Lazy<PlinkoHudPresenter> hud;
};

class PlinkoWaveController final : public virtual Service {
 public:
  Task<> ActiveWaveEnded();

 private:
  Needs<PlinkoBallLoader> loader;
  Needs<PlinkoBumperController> bumpers;
  Needs<PlinkoRewardConsumer> rewards;
  Needs<News> news;
  Needs<PlinkoAnalyticsContext> analytics;
  Needs<PlinkoResourceAccumulator> accumulator;
  Lazy<PlinkoHudPresenter> hud;
};

}  // namespace Talvero::Ottrel::Gameplay
