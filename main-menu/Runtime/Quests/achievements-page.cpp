// Great deeds. Each shows its next step. What they bring flies into purses above them.
#include "game-commons/Runtime/Quests/achievements.h"
#include "main-menu/Runtime/Quests/quest-row.h"
#include "metagame/Runtime/Commons/Rewards/reward-claimer.h"
#include "metagame/Runtime/Commons/Rewards/reward-previews.h"

namespace Talvero::Ottrel::MainMenu {

class AchievementPresenter final : public QuestRowPresenter {
 public:
  void Prepare() override {
    QuestRowPresenter::Prepare();
    ShowStep(*context);
  }

 private:
  void ShowStep(const AchievementContext& deed) {
    Fill(deed);
    ShowMedal(deed);
    reward->SetActive(deed.State != QuestState::Claimed);
    for (SceneObject* former : reward->Children()) Destroy(*former);
    previews->Create({deed.Reward}, {}, {.CombineResources = true, .ShowAmounts = true}, *reward,
                     *Assets::Load<RewardViewObjects>("quest-reward-views"));
  }
  // Of bronze at first, of silver half way, of gold in the end.
  void ShowMedal(const AchievementContext& deed) {
    const int half = deed.ClaimedTiers * 2 / deed.Tiers;
    bronze->SetActive(half == 0);
    silver->SetActive(half == 1);
    gold->SetActive(half == 2);
    steps->text = std::to_string(std::min(deed.ClaimedTiers + 1, deed.Tiers));
  }

  void Claim() override {
    const auto won = achievements->ClaimAchievementReward(context->Type);
    if (!won) return Log::Error("Could not claim achievement reward for {}", NameOf(context->Type));
    ShowStep(achievements->GetAchievement(context->Type));
    claimer->ClaimRewards({.ResourceRewards = {*won}, .Source = "achievement", .ShowWidgetsWhileClaiming = false},
                          reward->Position());
  }

  Element<Text> steps{"Medal/Step"};
  Element<SceneObject> reward{"Reward"}, bronze{"Medal/Bronze"}, silver{"Medal/Silver"}, gold{"Medal/Gold"};
  Needs<AchievementContext> context;
  Needs<AchievementController> achievements;
  Needs<CombinedResourceRewardViewFactory> previews;
  Needs<RewardClaimer> claimer;
};
PRESENTER(AchievementPresenter, "award-row")

class AchievementsPresenter final : public QuestContainerPresenterBase {
 public:
  void Prepare() override {
    for (const AchievementContext& deed : Sorted(achievements->GetAchievements()))
      ui->Create<AchievementPresenter>(&*list, deed);
  }
  bool HaveActionableItems() const override { return achievements->IsAnyAchievementClaimable(); }

 private:
  Element<SceneObject> list{"List"};
  Needs<AchievementController> achievements;
  Needs<UiFactory> ui;
};
PRESENTER(AchievementsPresenter)

}  // namespace Talvero::Ottrel::MainMenu
