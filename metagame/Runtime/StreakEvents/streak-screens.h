// How a streak event is seen: its button, which can play what a level has changed, and the popup behind it.
//
//   const auto button = ui->Create<StreakEventButtonPresenter>(parent, StreakEventPresenterContext(event));
//   ... a level is played ...
//   co_await button->ProgressAsync();
//   button->UpdateStreakToCurrent();
//   co_await button->AnimateSliderStreak();
#pragma once

#include <stop_token>

#include "commons/Runtime/Engine/ranges.h"
#include "commons/Runtime/Events/streak-events.h"
#include "commons/Runtime/Rewards/reward-views.h"
#include "commons/Runtime/Utilities/Timer/timers.h"
#include "engine/data/curve.h"
#include "ui/ui-factory.h"

namespace Talvero::Metagame::StreakEvents {

using namespace Talvero::Commons::Events;

// The event, and from where the screens begin: as it was before a level, or as it is.
struct StreakEventPresenterContext {
  StreakEventContext EventContext;
  int StartingProgress, StartingStreak;
  explicit StreakEventPresenterContext(StreakEventContext event)
      : EventContext(std::move(event)),
        StartingProgress(EventContext.ActiveStreakEvent->Progress),
        StartingStreak(EventContext.ActiveStreakEvent->EventWinStreak) {}
};

class StreakEventAnimationSettings : public Settings {
 public:
  FloatRange timeRange;     // seconds: the shortest and the longest
  Curve progressCurve;      // over 0..1
  float progressSpeed = 1;  // points a second
  DESCRIBE(StreakEventAnimationSettings, (), timeRange, progressCurve, progressSpeed)
};

// Either of a tier's rewards, or neither.
class TierRewardViews : public Component {
 public:
  Ref<ResourceRewardView> resource;
  Ref<TimedRewardView> timed;
  void Show(const EventTierConfiguration& tier, RewardViewDisplayHandler& handler, RewardViewDisplayContext context,
            bool both);
  DESCRIBE(TierRewardViews, (Component), resource, timed)
};

// The way through the active tier, what it pays, and what the next win is worth.
class StreakEventProgressPresenter final : public Presenter {
 public:
  void Prepare() override;
  void UpdateProgress(float progress);
  void UpdateStreak(int streak);
  void UpdateStreakToCurrent() { UpdateStreak(event->EventContext.ActiveStreakEvent->EventWinStreak); }
  Task<> ProgressAsync(std::stop_token stop);  // to where the event is now

 private:
  Element<Text> amount{"Bar/Label"}, score{"Score"};
  Element<Image> bar{"Bar/Fill"};
  Element<TierRewardViews> rewards{"Reward"};
  Needs<StreakEventPresenterContext> event;
  Needs<RewardViewDisplayHandler> display;
  Needs<StreakEventAnimationSettings> settings;
};

// How the window over the scores moves.
class StreakEventScoreSliderView : public Component {
 public:
  float animationDelay = 0.25f;  // seconds before it moves, and after
  float moveSpeed = 5;           // slots a second
  DESCRIBE(StreakEventScoreSliderView, (Component), animationDelay, moveSpeed)
};

// What wins in a row are worth. A window over them shows the current one lit.
class StreakEventScoreSliderPresenter final : public Presenter, public ITickable {
 public:
  void Prepare() override;
  void Tick() override;
  Task<> AnimateToIndexAsync(int index, std::stop_token stop);

 private:
  int Clamped(int index) const;

  Element<SceneObject> slots{"Slots"}, indicator{"Indicator"}, lit{"Indicator/Lit"};
  Element<StreakEventScoreSliderView> times;
  float place = 0;  // the slot under the window; between two of them while it moves
  Needs<StreakEventPresenterContext> event;
};

class StreakEventButtonPresenter final : public Presenter {
 public:
  void Prepare() override;
  const std::string& EventId() const { return event->EventContext.ActiveStreakEvent->Id; }
  Task<> ProgressAsync(std::stop_token stop = {}) { return progress->ProgressAsync(stop); }
  void UpdateStreakToCurrent() { progress->UpdateStreakToCurrent(); }
  Task<> AnimateSliderStreak(std::stop_token stop = {});  // nothing, when the next win is worth as much as before

 private:
  Element<Button> button;
  Needs<StreakEventPresenterContext> event;
  Needs<StreakEventProgressPresenter> progress;
  Needs<StreakEventScoreSliderPresenter> slider;
  Needs<UiFactory> ui;
};

// In the place of the button while the event is locked.
class StreakEventLockedButtonView : public Component {
 public:
  Ref<Text> lockReason;
  void SetLockReason(std::string_view reason) { lockReason->text = reason; }
  DESCRIBE(StreakEventLockedButtonView, (Component), lockReason)
};

}  // namespace Talvero::Metagame::StreakEvents
