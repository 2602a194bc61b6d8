// The harvest: what grew while the player was away waits in a cart. Two popups open from it.
#pragma once

#include "commons/Runtime/Utilities/Timer/timers.h"
#include "game-commons/Runtime/Idle/idle-harvest.h"
#include "game-commons/Runtime/Quests/quest-message-bus.h"
#include "metagame/Runtime/Commons/Costs/cost-buttons.h"
#include "metagame/Runtime/Commons/Resources/resource-widgets.h"
#include "metagame/Runtime/Commons/Rewards/reward-claimer.h"
#include "metagame/Runtime/Commons/Rewards/reward-previews.h"

namespace Talvero::Ottrel::MainMenu {

using namespace Talvero::Commons;
using namespace Talvero::Ottrel::Commons;

// Open these only while the controller has an ActiveFeature().
class IdleHarvestPresenter final : public UI::Presenter, public ITimerListener {
 public:
  void Prepare() override;
  void OnTimerTick() override { Refresh(); }

 private:
  void Refresh();
  void ShowLoads(int count);
  Task<> Claim();

  UI::Element<SceneObject> items{"Cart/Items"}, steps{"Steps"}, rewards{"Rewards"}, growing{"Growing"};
  UI::Element<Text> now{"Now/Time"}, longest{"Longest"}, untilNext{"Claim/Waiting/Time"};
  UI::Element<SceneObject> waiting{"Claim/Waiting"}, quickPip{"Quick/Pip"};
  UI::Element<Button> claim{"Claim"}, quick{"Quick"};
  Needs<IdleHarvestController> harvest;
  Needs<Metagame::Commons::CombinedResourceRewardViewFactory> previews;
  Needs<Metagame::Commons::RewardClaimer> claimer;
  Needs<Metagame::Commons::DynamicResourceWidgets> purses;
  Needs<TimerService> timer;
  Needs<QuestMessageBus> quests;
  Needs<UI::UiFactory> ui;
  int shown = -1;  // loads in the cart
};

// Loads at once, for one of several prices.
class QuickHarvestPresenter final : public UI::Presenter {
 public:
  void Prepare() override;

 private:
  void ShowCosts();
  Task<> Harvest(CostInstance price);
  Task<> Pay(CostInstance price);

  UI::Element<SceneObject> rewards{"Rewards"}, costs{"Costs"};
  Needs<IdleHarvestController> harvest;
  Needs<CostController> payments;
  Needs<CostLimitController> limits;
  Needs<Metagame::Commons::CombinedResourceRewardViewFactory> previews;
  Needs<Metagame::Commons::RewardClaimer> claimer;
  Needs<Metagame::Commons::DynamicResourceWidgets> purses;
  Needs<QuestMessageBus> quests;
  Needs<UI::UiFactory> ui;
  std::vector<std::shared_ptr<Metagame::Commons::CostButtonPresenter>> buttons;
};

}  // namespace Talvero::Ottrel::MainMenu
