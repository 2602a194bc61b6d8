// The calendar: a gift for each day on which the player comes.
#include "game-commons/Runtime/Quests/login-quests.h"
#include "main-menu/Runtime/Quests/quests-popup.h"
#include "metagame/Runtime/Commons/Rewards/reward-claimer.h"
#include "metagame/Runtime/Commons/Rewards/reward-previews.h"

namespace Talvero::Ottrel::MainMenu {

class LoginQuestsPresenter final : public QuestContainerPresenterBase {
 public:
  void Prepare() override {
    calendars->TryReset(Id());
    const auto looks = Assets::Load<RewardViewObjects>("quest-reward-views");
    int number = 0;
    for (const LoginQuestRewardContext& day : calendars->GetContext(Id())) {
      const SceneObject& shown = Day(++number);
      shown.Child("Day")->Get<Text>()->text = fmt::format("Day {}", number);
      const SceneObject& ready = *shown.Child("ReadyToClaim");
      const Ref<Button> claim = ready.Child("Claim")->Get<Button>();
      claim->clicked.Add(*this, [this] { Claim(); });
      ready.Get<Button>()->clicked.Add(*this, [claim] { claim->Click(); });
      previews->Create(day.Reward.ResourceRewards, day.Reward.GachaRewards,
                       {.CombineResources = true, .ShowVfx = true, .ShowAmounts = true}, *shown.Child("Reward"),
                       *looks);
    }
    ShowStates();
  }
  bool HaveActionableItems() const override { return calendars->AreRewardsClaimable(Id()); }

 private:
  const SceneObject& Day(int number) const { return view->Part(std::to_string(number)); }
  void ShowStates() {
    int number = 0;
    for (const LoginQuestRewardContext& day : calendars->GetContext(Id())) ShowState(Day(++number), day.State);
  }

  // All days that are ready at once: what several of them bring is one heap.
  void Claim() {
    ClaimRewardContext rewards{.TapToClaim = true, .Source = Id()};
    for (const LoginQuestReward& day : calendars->ClaimRewards(Id())) {
      for (const ResourceReward& reward : day.ResourceRewards) AddTo(rewards.ResourceRewards, reward);
      std::copy(day.GachaRewards.begin(), day.GachaRewards.end(), std::back_inserter(rewards.GachaRewards));
    }
    ShowStates();
    claimer->ClaimRewardsAsync(std::move(rewards));
  }

  Needs<LoginQuestsController> calendars;
  Needs<CombinedResourceRewardViewFactory> previews;
  Needs<RewardClaimer> claimer;
};
PRESENTER(LoginQuestsPresenter)

}  // namespace Talvero::Ottrel::MainMenu
