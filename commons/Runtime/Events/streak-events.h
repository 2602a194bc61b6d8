// Streak events: each level that is won adds to the score of a round, and the more wins in a row, the more. The score
// climbs through tiers, and each one pays as soon as it is reached. Nothing in this game begins one yet; the scene
// Streaks shows how it is done:
//
//   scheduler->TryScheduleEvents(begun);                          // now and then: rounds begin, and begin again
//   StreakEventLevelContext level{streaks->GetEventContext(id)};  // as a level begins
//   results->RecordWin(level);                                    // or RecordLoss, as it ends
#pragma once

#include "commons/Runtime/Json/json-file-repository.h"
#include "commons/Runtime/PlayerResources/player-resources.h"
#include "commons/Runtime/Rewards/rewards.h"

namespace Talvero::Commons::Events {

// --- what is authored

struct EventUnlockConfiguration {
  int availableAtLevel = 0;
  DESCRIBE(EventUnlockConfiguration, (), availableAtLevel)
};
struct EventDurationConfiguration {
  int durationSeconds = 0, startingHourUtc = 0;  // counted from that hour of the day on which a round begins
  DESCRIBE(EventDurationConfiguration, (), durationSeconds, startingHourUtc)
};
struct EventTierConfiguration {
  int requiredScore = 0;  // within this tier
  ResourceReward resourceReward;
  TimedReward timedReward;
  DESCRIBE(EventTierConfiguration, (), requiredScore, resourceReward, timedReward)
};

class StreakEventConfiguration : public Settings {
 public:
  std::string id, displayName;
  bool disabled = false;
  EventUnlockConfiguration unlock;
  EventDurationConfiguration duration;
  std::vector<EventTierConfiguration> tiers;
  std::vector<int> streakScores;  // of a win, by the wins in a row before it; the last one holds for all longer ones
  AssetReference<SceneObject> lockedTemplate;  // in the place of its button while it is locked
  DESCRIBE(StreakEventConfiguration, (), id, displayName, disabled, unlock, duration, tiers, streakScores,
           lockedTemplate)
};

// --- what is stored

class ActiveStreakEvent : public StringIdEntityBase {
 public:
  int Progress = 0, EventWinStreak = 0;  // in this round
  DateTime EndTime{};
  DESCRIBE(ActiveStreakEvent, (StringIdEntityBase), Progress, EventWinStreak, EndTime)
};
using ActiveStreakEventRepository = JsonFileRepository<std::string, ActiveStreakEvent>;

struct StreakEventContext {
  std::shared_ptr<const StreakEventConfiguration> Configuration;
  std::shared_ptr<Events::ActiveStreakEvent> ActiveStreakEvent;
};

// One level, from its beginning to its result.
struct StreakEventLevelContext {
  std::string EventId;
  int StartingProgress = 0, StartingStreak = 0;
  std::string RewardPayload = {};  // what a win has brought waits under this name until it was shown

  explicit StreakEventLevelContext(const StreakEventContext& event)
      : EventId(event.ActiveStreakEvent->Id),
        StartingProgress(event.ActiveStreakEvent->Progress),
        StartingStreak(event.ActiveStreakEvent->EventWinStreak) {}
};

// --- tiers

namespace StreakEventExtensions {
struct Tier {
  const EventTierConfiguration& tier;
  int index;
};
Tier GetTierForProgress(const StreakEventConfiguration& configuration, int progress);  // the last one once all are done
std::vector<const EventTierConfiguration*> GetRewardableTiers(const StreakEventConfiguration& configuration,
                                                              int startingProgress, int endingProgress);
float GetInternalTierProgress(const StreakEventConfiguration& configuration, float progress);
int GetStreakScore(const StreakEventConfiguration& configuration, int winStreak);
bool IsCompleted(const StreakEventContext& event);
bool IsValid(const ResourceReward& reward);
bool IsValid(const TimedReward& reward);
}  // namespace StreakEventExtensions

// --- rounds

// Any of these can keep the player out.
struct IEventQualifier {
  virtual bool PlayerQualifiesForEvent(std::string_view eventId, std::string& disqualificationReason) const = 0;
};

class StreakEventScheduler final : public virtual Service {
 public:
  // Also lists the rounds that begin now.
  bool TryScheduleEvents(std::vector<std::shared_ptr<ActiveStreakEvent>>& activeEvents);

 private:
  bool MayBegin(const StreakEventConfiguration& configuration) const;
  DateTime NewEndTime(const StreakEventConfiguration& configuration) const;

  Needs<ActiveStreakEventRepository> rounds;
  Needs<IDateTimeProvider> clock;
  NeedsAll<StreakEventConfiguration> configurations;
  NeedsAll<IEventQualifier> qualifiers;
};

class StreakEventController final : public virtual Service {
 public:
  std::vector<StreakEventContext> GetActiveStreakEvents() const;
  std::optional<StreakEventContext> GetEventContext(std::string_view eventId) const;  // also when its round is over
  std::vector<std::shared_ptr<const StreakEventConfiguration>> GetLockedEventConfigurations() const { return {}; }

 private:
  Needs<ActiveStreakEventRepository> rounds;
  Needs<IDateTimeProvider> clock;
  NeedsAll<StreakEventConfiguration> configurations;
};

class StreakEventRewardClaimer final : public virtual Service {
 public:
  // Gives the payload under which all of it waits to be shown.
  std::string ClaimRewards(const StreakEventContext& event, const std::vector<const EventTierConfiguration*>& tiers);

 private:
  Needs<PlayerResourceHandler> balances;
  Needs<PlayerResourceMultiplierHandler> multipliers;
};

class StreakEventResultRecorder final : public virtual Service {
 public:
  void RecordWin(StreakEventLevelContext& level);
  void RecordLoss(const StreakEventLevelContext& level);  // what was won before it stays

 private:
  Needs<ActiveStreakEventRepository> rounds;
  Needs<StreakEventController> events;
  Needs<StreakEventRewardClaimer> claimer;
};

struct CommonEventBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Commons::Events
