// The tasks of a day or a week, and the chests that their trophies open.
#include "commons/Runtime/Utilities/Timer/timers.h"
#include "commons/Runtime/Utilities/duration-texts.h"
#include "engine/scene/animation.h"
#include "game-commons/Runtime/Quests/timed-quests.h"
#include "main-menu/Runtime/Quests/quest-row.h"
#include "metagame/Runtime/Commons/Rewards/reward-claimer.h"
#include "metagame/Runtime/Commons/Rewards/reward-previews.h"
#include "ui/ramping.h"

namespace Talvero::Ottrel::MainMenu {

constexpr const char* Trophies = "trophies";  // they fly like resources, but aren't any

// --- a task

struct QuestSet {
  std::string Id;
};

class TimedQuestPresenter final : public QuestRowPresenter {
 public:
  void Prepare() override {
    QuestRowPresenter::Prepare();
    trophies->text = std::to_string(context->RewardedTrophies);
    Fill(*context);
  }

 private:
  void Claim() override {
    Fill(quests->ClaimQuestProgress(set->Id, context->Type));
    emissions->EmitAsync(Trophies, context->RewardedTrophies, trophies->object->Position());
  }

  Element<Text> trophies{"Trophies"};
  Needs<QuestSet> set;
  Needs<TimedQuestProgressContext> context;
  Needs<TimedQuestsController> quests;
  Needs<RewardEmissions> emissions;
};
PRESENTER(TimedQuestPresenter, "quest-task")

// --- all of them

class TimedQuestContainerPresenter final : public QuestContainerPresenterBase, public ITimerListener {
 public:
  void Prepare() override {
    quests->Refresh(Id());
    for (const auto& task : Sorted(quests->GetProgress(Id())))
      ui->Create<TimedQuestPresenter>(&*tasks, QuestSet{Id()}, task);
    AddChests();
    purse->arrived.Add(*this, [this] {
      purse->object->Get<Animator>()->Play("Receive");
      ShowTrophies();
    });
    open->clicked.Add(*this, [this] { OpenChests(); });
    timer->RegisterListener(*this, std::chrono::seconds(1));
    OnTimerTick();
  }
  void OnEnabled(bool enabled) override {
    QuestContainerPresenterBase::OnEnabled(enabled);
    if (enabled) ShowTrophies();
  }
  bool HaveActionableItems() const override { return quests->AreQuestsActionable(Id()); }

  // What is new comes with the next opening.
  void OnTimerTick() override {
    const TimeSpan left = quests->TimeToComplete(Id());
    if (left < TimeSpan(0) || left > lastLeft) return (void)popup->Hide();
    lastLeft = left;
    time->text = FormattedTimePrecise(left);
  }

 private:
  // Each stands where the bar ends when it is reached.
  void AddChests() {
    const auto tiers = quests->GetRewardContext(Id()).Tiers;
    for (const TimedQuestRewardTier& tier : tiers) {
      SceneObject& chest = Clone(Assets::NeedTemplate("quest-chest"), &*chests);
      const float place = static_cast<float>(tier.RequiredTrophies) / static_cast<float>(tiers.back().RequiredTrophies);
      chest.Get<Rect>()->SetAnchorsX(place, place);
      chest.Child("Trophies")->Get<Text>()->text = std::to_string(tier.RequiredTrophies);
      chest.Child("ReadyToClaim")->Get<Button>()->clicked.Add(*this, [this] {
        if (open->interactable) open->Click();  // otherwise they are bursting already
      });
      SceneObject& closed = *chest.Child("Unclaimed");
      previews->Create(tier.ResourceRewards, tier.GachaRewards, {.ShowAmounts = true}, *closed.Child("Inside"));
      closed.Get<Button>()->clicked.Add(*this, [this, &closed] { LookInto(closed); });
    }
  }

  // Of one closed chest at a time; another tap closes it again.
  void LookInto(const SceneObject& closed) {
    for (const SceneObject* chest : chests->Children()) {
      const SceneObject* one = chest->Child("Unclaimed");
      SceneObject& inside = *one->Child("Inside");
      inside.SetActive(one == &closed && !inside.ActiveSelf());
    }
  }

  void ShowTrophies() {
    const TimedQuestsRewardTiersContext rewards = quests->GetRewardContext(Id());
    trophies->SetValue(static_cast<float>(rewards.CurrentTrophies), false);
    way->fillAmount =
        static_cast<float>(rewards.CurrentTrophies) / static_cast<float>(rewards.Tiers.back().RequiredTrophies);
    bool isAnyReady = false;
    for (size_t i = 0; i < rewards.TierStates.size(); ++i) {
      ShowState(*chests->Children()[i], rewards.TierStates[i]);
      isAnyReady |= rewards.TierStates[i] == QuestRewardState::ReadyToClaim;
    }
    open->interactable = isAnyReady;
  }

  // They burst open before the player sees what was in them. By then it is stored as his.
  Task<> OpenChests() {
    constexpr float opening = 0.5f;  // seconds
    ClaimRewardContext rewards{
        .TapToClaim = true, .Source = StringUtility::ToSnakeCase(Id()), .SecondsBefore = opening};
    for (const TimedQuestRewardTier& tier : quests->ClaimRewards(Id())) {
      std::copy(tier.ResourceRewards.begin(), tier.ResourceRewards.end(), std::back_inserter(rewards.ResourceRewards));
      std::copy(tier.GachaRewards.begin(), tier.GachaRewards.end(), std::back_inserter(rewards.GachaRewards));
    }
    claimer->ClaimRewardsAsync(std::move(rewards));
    open->interactable = false;
    for (const SceneObject* chest : chests->Children())
      if (const SceneObject* ready = chest->Child("ReadyToClaim"); ready->ActiveSelf())
        ready->Get<Animator>()->Play("Open");
    co_await RealSeconds(opening);
    if (view) ShowTrophies();
  }

  TimeSpan lastLeft = TimeSpan::max();
  Element<Text> time{"Time/Left"};
  Element<SceneObject> tasks{"Tasks/List"}, chests{"Chests/Row"};
  Element<RewardAnchor> purse{"Chests/Purse"};
  Element<RampingText> trophies{"Chests/Purse"};
  Element<Image> way{"Chests/Way/Fill"};
  Element<Button> open{"Chests/Open"};
  Needs<TimedQuestsController> quests;
  Needs<UiFactory> ui;
  Needs<TimerService> timer;
  Needs<RewardClaimer> claimer;
  Needs<CombinedResourceRewardViewFactory> previews;
  Lazy<QuestsPopupPresenter> popup;
};
PRESENTER(TimedQuestContainerPresenter)

}  // namespace Talvero::Ottrel::MainMenu
