// The harvest: what grew while the player was away waits in a cart. Two popups open from it.
#pragma once

#include "commons/Runtime/Purchasing/InApp/in-app-controller.h"
#include "commons/Runtime/Utilities/Timer/timers.h"
#include "game-commons/Runtime/Idle/idle-harvest.h"
#include "game-commons/Runtime/Quests/quest-message-bus.h"
#include "metagame/Runtime/Commons/Costs/cost-buttons.h"
#include "metagame/Runtime/Commons/Resources/resource-settings.h"
#include "metagame/Runtime/Commons/Resources/resource-widgets.h"
#include "metagame/Runtime/Commons/Rewards/reward-claimer.h"
#include "metagame/Runtime/Commons/Rewards/reward-previews.h"

namespace Talvero::Ottrel::MainMenu {

// Open these only while the controller has an ActiveFeature().
class IdleHarvestPresenter final : public Presenter, public ITimerListener {
 public:
  void Prepare() override;
  void OnTimerTick() override { Refresh(); }

 private:
  void Refresh();
  void ShowLoads(int count);
  Task<> Claim();

  Element<SceneObject> items{"Cart/Items"}, steps{"Steps"}, rewards{"Rewards"}, empty{"Empty"};
  Element<Text> now{"Now/Time"}, longest{"Longest"}, untilNext{"Claim/Waiting/Time"};
  Element<SceneObject> waiting{"Claim/Waiting"}, quickPip{"Quick/Pip"};
  Element<Button> claim{"Claim"}, quick{"Quick"};
  Needs<IdleHarvestController> harvest;
  Needs<CombinedResourceRewardViewFactory> previews;
  Needs<RewardClaimer> claimer;
  Needs<DynamicResourceWidgets> purses;
  Needs<TimerService> timer;
  Needs<QuestMessageBus> quests;
  Needs<UiFactory> ui;
  int shown = -1;  // loads in the cart
};

// Loads at once, for one of several prices.
class QuickHarvestPresenter final : public Presenter {
 public:
  void Prepare() override;

 private:
  void ShowCosts();
  Task<> Harvest(CostInstance price);
  Task<> Pay(CostInstance price);

  Element<Text> words{"Words"};
  Element<SceneObject> rewards{"Rewards"}, costs{"Costs"};
  Needs<ResourceSettings> resources;
  Needs<IdleHarvestController> harvest;
  Needs<CostController> payments;
  Needs<CostLimitController> limits;
  Needs<InAppController> store;
  Needs<CombinedResourceRewardViewFactory> previews;
  Needs<RewardClaimer> claimer;
  Needs<DynamicResourceWidgets> purses;
  Needs<QuestMessageBus> quests;
  Needs<UiFactory> ui;
  std::vector<std::shared_ptr<CostButtonPresenter>> buttons;
};

}  // namespace Talvero::Ottrel::MainMenu
