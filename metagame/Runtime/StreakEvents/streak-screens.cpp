/*
 * Shows how far the player has come in a streak event: a progress bar, a slider for what a win is
 * worth, a popup with the tiers, and the button that opens it. Bar and slider begin at the
 * starting values in StreakEventPresenterContext, and coroutines with a stop token then move them
 * to the current ones. The slider's coroutine changes place, and Tick turns place into positions.
 */
#include "metagame/Runtime/StreakEvents/streak-screens.h"

#include "commons/Runtime/Utilities/duration-texts.h"
#include "engine/data/describe.h"
#include "engine/scene/animation.h"

namespace Talvero::Metagame::StreakEvents {

using namespace std::chrono_literals;
using namespace StreakEventExtensions;

// A tier with both rewards shows both on the bar, which passes true, and just the resource in the
// popup, which passes false. A tier with one reward shows that one either way.
void TierRewardViews::Show(const EventTierConfiguration& tier, RewardViewDisplayHandler& handler,
                           RewardViewDisplayContext context, bool both) {
  const bool showsResource = IsValid(tier.resourceReward);
  const bool showsTimed = IsValid(tier.timedReward) && (both || !showsResource);
  resource->object->SetActive(showsResource);
  timed->object->SetActive(showsTimed);
  if (showsResource) handler.Handle(*resource, tier.resourceReward, context);
  if (showsTimed) handler.Handle(*timed, tier.timedReward, context);
}

// --- the bar

void StreakEventProgressPresenter::Prepare() {
  UpdateProgress(static_cast<float>(event->StartingProgress));
  UpdateStreak(event->StartingStreak);
}

// A within of 30.7 out of 50 reads "30/50" while the bar stands at 0.614. requiredScore must be
// above 0 because it divides. ProgressAsync calls this each frame, so tier and rewards change as
// the bar passes a border.
void StreakEventProgressPresenter::UpdateProgress(float progress) {
  const StreakEventConfiguration& configuration = *event->EventContext.Configuration;
  const EventTierConfiguration& tier = GetTierForProgress(configuration, static_cast<int>(progress)).tier;
  const float within = GetInternalTierProgress(configuration, progress);
  amount->text = fmt::format("{}/{}", static_cast<int>(within), tier.requiredScore);
  bar->fillAmount = within / static_cast<float>(tier.requiredScore);
  rewards->Show(tier, *display, {.ShowVfx = false}, true);
}

void StreakEventProgressPresenter::UpdateStreak(int streak) {
  score->text = fmt::format("x{}", GetStreakScore(*event->EventContext.Configuration, streak));
}

Task<> StreakEventProgressPresenter::ProgressAsync(std::stop_token stop) {
  const float start = static_cast<float>(event->StartingProgress);
  const float end = static_cast<float>(event->EventContext.ActiveStreakEvent->Progress);
  // 50 points at a speed of 100 would take 0.5 seconds; a range from 1 to 3 makes it 1. No change
  // at all still takes the shortest time.
  const float time =
      std::clamp(std::abs(end - start) / settings->progressSpeed, settings->timeRange.Min, settings->timeRange.Max);
  for (float elapsed = 0; elapsed < time; elapsed += Time::Delta()) {
    if (stop.stop_requested()) co_return;
    // Held to 0..1, so a curve that swings past its ends can't carry the bar beyond start or end.
    UpdateProgress(start + Clamp01(settings->progressCurve(elapsed / time)) * (end - start));
    co_await NextFrame();
  }
  // The last frame of the loop falls short of the full time; this sets the exact value.
  UpdateProgress(end);
}

// --- what a win is worth

void StreakEventScoreSliderPresenter::Prepare() {
  const auto& scores = event->EventContext.Configuration->streakScores;
  // With 5 scores and 4 slots, the last two both write to the last slot and the fifth stays. The
  // lit row needs at least as many children as slots.
  for (int i = 0; i < static_cast<int>(scores.size()); ++i)
    for (const Ref<SceneObject>& row : {Ref<SceneObject>(slots), Ref<SceneObject>(lit)})
      row->Children()[Clamped(i)]->Get<Text>()->text = fmt::format("x{}", scores[i]);
  place = static_cast<float>(Clamped(event->StartingStreak));
}

// Needs at least one slot, or the upper bound would fall to -1, below the lower one.
int StreakEventScoreSliderPresenter::Clamped(int index) const {
  return std::clamp(index, 0, static_cast<int>(slots->Children().size()) - 1);
}

// The window moves, and the lit row in it stays over the other one.
void StreakEventScoreSliderPresenter::Tick() {
  // At place 2.25 the window stands a quarter of the way from slot 2 to slot 3. On the last slot
  // both ends are the same, since Clamped holds the neighbour back.
  const int left = static_cast<int>(place);
  const float x = std::lerp(slots->Children()[left]->Position().x, slots->Children()[Clamped(left + 1)]->Position().x,
                            place - static_cast<float>(left));
  const Vec3 before = indicator->Position();
  indicator->SetPosition({x, before.y, before.z});
  lit->SetPosition(slots->Position());
}

Task<> StreakEventScoreSliderPresenter::AnimateToIndexAsync(int index, std::stop_token stop) {
  const float goal = static_cast<float>(Clamped(index));
  co_await RealSeconds(times->animationDelay);
  // The last step is cut to what is left, 0.1 from 2.9 to 3 with a step of 0.25, so place lands on
  // goal and the loop can end. moveSpeed must be above 0 for that.
  while (place != goal && !stop.stop_requested()) {
    const float step = times->moveSpeed * Time::UnscaledDelta();
    place += std::clamp(goal - place, -step, step);
    co_await NextFrame();
  }
  if (!stop.stop_requested()) co_await RealSeconds(times->animationDelay);
}

// --- the popup

class StreakEventInfoPresenter final : public Presenter {
 public:
  Task<> WaitForClose() const { return WaitForCloseAsync(); }
};
PRESENTER(StreakEventInfoPresenter, "streak-info")

class StreakEventDurationPresenter final : public Presenter, public ITimerListener {
 public:
  void Prepare() override {
    timers->RegisterListener(*this, 1s);
    // Fills in the text at once, without waiting a second for the first tick.
    OnTimerTick();
  }
  void OnTimerTick() override {
    const TimeSpan left = event->EventContext.ActiveStreakEvent->EndTime - clock->UtcNow();
    time->text = left <= 0s ? "Completed" : FormattedTime(left, false);
  }

 private:
  Element<Text> time{"Time"};
  Needs<StreakEventPresenterContext> event;
  Needs<TimerService> timers;
  Needs<IDateTimeProvider> clock;
};
PRESENTER(StreakEventDurationPresenter)

struct StreakEventRewardContext {
  const EventTierConfiguration& Configuration;
  int TierIndex, TotalTiers;
  bool Claimed;
};

class StreakEventRewardPresenter final : public Presenter {
 public:
  void Prepare() override {
    tier->text = std::to_string(context->TierIndex + 1);
    way->SetActive(context->TierIndex + 1 < context->TotalTiers);
    rewards->Show(context->Configuration, *display, {.ShowVfx = false, .ShowDaysAsHours = true}, false);
    claimed->SetActive(context->Claimed);
  }

 private:
  Element<Text> tier{"Tier"};
  Element<SceneObject> way{"WayOn"}, claimed{"Claimed"};
  Element<TierRewardViews> rewards{"Reward"};
  Needs<StreakEventRewardContext> context;
  Needs<RewardViewDisplayHandler> display;
};
PRESENTER(StreakEventRewardPresenter, "streak-reward")

class StreakEventPresenter final : public Presenter, public ITickable {
 public:
  void Prepare() override {
    const StreakEventConfiguration& configuration = *event->EventContext.Configuration;
    title->text = configuration.displayName;
    info->clicked.Add(*this, [this] { ui->CreateOverlay<StreakEventInfoPresenter>(); });
    const int count = static_cast<int>(configuration.tiers.size());
    const int active = ActiveTier();
    // With tier 2 active, 0 and 1 are claimed. IsCompleted is asked too, because the index alone
    // leaves the active tier unclaimed.
    for (int i = 0; i < count; ++i)
      ui->Create<StreakEventRewardPresenter>(
          list->content->object,
          StreakEventRewardContext{configuration.tiers[i], i, count, i < active || IsCompleted(event->EventContext)});
  }
  void Tick() override {  // once they are laid out
    // exchange hands back the old value, so just the first tick jumps and the player can scroll
    // freely afterwards.
    if (!std::exchange(isThere, true)) list->JumpToPage(ActiveTier());
  }

 private:
  int ActiveTier() const {
    return GetTierForProgress(*event->EventContext.Configuration, event->EventContext.ActiveStreakEvent->Progress)
        .index;
  }

  bool isThere = false;
  Element<Text> title{"Panel/Title"};
  Element<Button> info{"Panel/Info"};
  Element<ScrollView> list{"Panel/Body/Rewards"};
  Needs<StreakEventPresenterContext> event;
  Needs<UiFactory> ui;
};
PRESENTER(StreakEventPresenter, "streak-popup")

// --- the button

void StreakEventButtonPresenter::Prepare() {
  button->clicked.Add(
      *this, [this] { ui->CreateOverlay<StreakEventPresenter>(StreakEventPresenterContext(event->EventContext)); });
}

Task<> StreakEventButtonPresenter::AnimateSliderStreak(std::stop_token stop) {
  const StreakEventConfiguration& configuration = *event->EventContext.Configuration;
  const int current = event->EventContext.ActiveStreakEvent->EventWinStreak;
  // Compares scores, not streaks: when a longer streak is worth no more, the slider stays away.
  if (GetStreakScore(configuration, current) == GetStreakScore(configuration, event->StartingStreak)) co_return;
  const Ref<Animator> animator = slider->view->object->Get<Animator>();
  co_await animator->PlayAndWait("Show");
  // A stop during Show leaves without Hide; a stop during the slide still goes on to Hide.
  if (stop.stop_requested()) co_return;
  co_await slider->AnimateToIndexAsync(current, stop);
  animator->Play("Hide");
}

PRESENTER(StreakEventProgressPresenter)
REGISTER(StreakEventScoreSliderView)
PRESENTER(StreakEventScoreSliderPresenter)
PRESENTER(StreakEventButtonPresenter, "streak-button")
REGISTER(TierRewardViews)
REGISTER(StreakEventAnimationSettings)
REGISTER(StreakEventLockedButtonView)

}  // namespace Talvero::Metagame::StreakEvents
