/*
 * Runs timed events in which wins add points to a round and the tiers reached pay rewards. The
 * scheduler opens rounds, the controller joins a stored round with its configuration, and the
 * recorder changes the progress after a level and lets the claimer pay. Each tier's score counts
 * from the end of the tier before, so tiers of 10, 20 and 30 end at 10, 30 and 60. Whoever changes
 * a round must hand it to the repository's Update.
 */
#include "commons/Runtime/Events/streak-events.h"

#include "commons/Runtime/Json/json-bindings.h"
#include "engine/data/describe.h"

namespace Talvero::Commons::Events {

// --- tiers

StreakEventExtensions::Tier StreakEventExtensions::GetTierForProgress(const StreakEventConfiguration& configuration,
                                                                      int progress) {
  const auto& tiers = configuration.tiers;
  int end = 0, index = 0;
  for (const EventTierConfiguration& tier : tiers) {
    end += tier.requiredScore;
    // An end belongs to the next tier: with tiers of 10, 20 and 30 a progress of 10 is already in
    // the second one, index 1.
    if (progress < end) return {tier, index};
    ++index;
  }
  // Progress past all tiers stays in the last one. The loop has counted one too far by then, hence
  // the - 1. There must be at least one tier.
  return {tiers.at(tiers.size() - 1), index - 1};
}

std::vector<const EventTierConfiguration*> StreakEventExtensions::GetRewardableTiers(
    const StreakEventConfiguration& configuration, int startingProgress, int endingProgress) {
  // These point into the configuration, which has to outlive them.
  std::vector<const EventTierConfiguration*> reached;
  int end = 0;
  for (const EventTierConfiguration& tier : configuration.tiers) {
    end += tier.requiredScore;
    // The start is left out and the end is included, so no tier is paid twice when one level
    // starts where another ended. With tiers of 10, 20 and 30, going from 10 to 30 yields only the
    // second.
    if (startingProgress < end && end <= endingProgress) reached.push_back(&tier);
  }
  return reached;
}

float StreakEventExtensions::GetInternalTierProgress(const StreakEventConfiguration& configuration, float progress) {
  float begin = 0;
  for (const EventTierConfiguration& tier : configuration.tiers) {
    const float required = static_cast<float>(tier.requiredScore);
    // With tiers of 10, 20 and 30 a progress of 15 is 5 into the second tier. Past the end the
    // last tier counts as full, which gives 30.
    if (progress < begin + required) return progress - begin;
    begin += required;
  }
  return static_cast<float>(configuration.tiers.at(configuration.tiers.size() - 1).requiredScore);
}

int StreakEventExtensions::GetStreakScore(const StreakEventConfiguration& configuration, int winStreak) {
  const auto& scores = configuration.streakScores;
  // Streaks longer than the list keep its last score: with scores 1, 2, 3 a streak of 0 gives 1
  // and a streak of 5 gives 3.
  return scores.at(std::min<size_t>(winStreak, scores.size() - 1));
}

bool StreakEventExtensions::IsCompleted(const StreakEventContext& event) {
  int end = 0;
  for (const EventTierConfiguration& tier : event.Configuration->tiers) end += tier.requiredScore;
  return event.ActiveStreakEvent->Progress >= end;
}

bool StreakEventExtensions::IsValid(const ResourceReward& reward) {
  return !reward.ResourceId.empty() && reward.Amount > 0;
}
bool StreakEventExtensions::IsValid(const TimedReward& reward) {
  return !reward.AffectedResources.empty() && reward.DurationInSeconds > 0;
}

// --- rounds

bool StreakEventScheduler::MayBegin(const StreakEventConfiguration& configuration) const {
  std::string reason;
  // The first qualifier that refuses settles it, and with none at all the player qualifies. The
  // reason is asked for by the call but not used here.
  return !configuration.disabled && std::ranges::all_of(qualifiers, [&](const auto& qualifier) {
    return qualifier->PlayerQualifiesForEvent(configuration.id, reason);
  });
}

DateTime StreakEventScheduler::NewEndTime(const StreakEventConfiguration& configuration) const {
  // Counts from midnight UTC, not from the present moment, so rounds opened at different hours of
  // one day end together. A starting hour of 8 and 172800 seconds end at 8:00 two days later.
  const DateTime today = std::chrono::floor<std::chrono::days>(clock->UtcNow());
  return today + std::chrono::hours(configuration.duration.startingHourUtc) +
         std::chrono::seconds(configuration.duration.durationSeconds);
}

bool StreakEventScheduler::TryScheduleEvents(std::vector<std::shared_ptr<ActiveStreakEvent>>& activeEvents) {
  activeEvents.clear();
  for (const auto& configuration : configurations) {
    if (!MayBegin(*configuration)) continue;
    const auto last = rounds->Get(configuration->id);
    // A round that is neither over nor completed goes on untouched. Otherwise a new one is stored
    // under the same id, and the list receives only such new rounds.
    if (last && last->EndTime > clock->UtcNow() && !StreakEventExtensions::IsCompleted({configuration, last})) continue;
    const auto round = std::make_shared<ActiveStreakEvent>();
    round->Id = configuration->id;
    round->EndTime = NewEndTime(*configuration);
    activeEvents.push_back(rounds->Update(round));
  }
  return true;
}

std::vector<StreakEventContext> StreakEventController::GetActiveStreakEvents() const {
  std::vector<StreakEventContext> active;
  // Rounds whose configuration no longer exists give no context and are passed over.
  for (const auto& round : rounds->GetAll())
    if (const auto event = GetEventContext(round->Id))
      if (round->EndTime > clock->UtcNow() && !StreakEventExtensions::IsCompleted(*event)) active.push_back(*event);
  return active;
}

std::optional<StreakEventContext> StreakEventController::GetEventContext(std::string_view eventId) const {
  const auto round = rounds->Get(std::string(eventId));
  const auto configuration =
      std::ranges::find_if(configurations, [&](const auto& known) { return known->id == eventId; });
  if (!round || configuration == configurations.end()) return std::nullopt;
  return StreakEventContext{*configuration, round};
}

// --- results

std::string StreakEventRewardClaimer::ClaimRewards(const StreakEventContext& event,
                                                   const std::vector<const EventTierConfiguration*>& tiers) {
  // All rewards of one claim carry the same payload, which the recorder keeps with the level.
  const std::string payload = "streak_event_reward_" + event.ActiveStreakEvent->Id;
  for (const auto* tier : tiers)
    if (const ResourceReward& reward = tier->resourceReward; StreakEventExtensions::IsValid(reward))
      balances->Update(reward.ResourceId, reward.Amount,
                       {.needsConfirmation = true,
                        .changeContext = ResourceChangeContext{.Source = "streak_event"},
                        .payload = payload});
  // Each affected resource gets a multiplier of its own, so a reward that names two resources
  // prepares two.
  for (const auto* tier : tiers)
    if (const TimedReward& reward = tier->timedReward; StreakEventExtensions::IsValid(reward))
      for (const std::string& resource : reward.AffectedResources)
        multipliers->PrepareMultiplier(resource, reward.Multiplier, reward.DurationInSeconds, reward.Stacking, payload);
  return payload;
}

void StreakEventResultRecorder::RecordWin(StreakEventLevelContext& level) {
  const auto event = events->GetEventContext(level.EventId);
  if (!event) return;
  const auto& round = event->ActiveStreakEvent;
  // The score depends on the streak with which the level began, not on the one that this win
  // makes: scores 1, 2, 3 and a starting streak of 1 add 2.
  round->Progress += StreakEventExtensions::GetStreakScore(*event->Configuration, level.StartingStreak);
  ++round->EventWinStreak;
  rounds->Update(round);
  // Compares with the progress at the level's start: from 8 to 11 passes a first tier that ends at
  // 10. The round is stored before its rewards are claimed.
  const auto reached =
      StreakEventExtensions::GetRewardableTiers(*event->Configuration, level.StartingProgress, round->Progress);
  if (!reached.empty()) level.RewardPayload = claimer->ClaimRewards(*event, reached);
}

void StreakEventResultRecorder::RecordLoss(const StreakEventLevelContext& level) {
  const auto event = events->GetEventContext(level.EventId);
  if (!event) return;
  // A loss takes the progress back to where it stood when the level began and ends the streak, but
  // does not touch the end time.
  event->ActiveStreakEvent->Progress = level.StartingProgress;
  event->ActiveStreakEvent->EventWinStreak = 0;
  rounds->Update(event->ActiveStreakEvent);
}

void CommonEventBindings::Configure(Builder& builder) {
  RegisterPrivateRepository<ActiveStreakEventRepository>(builder);
  builder.Register<StreakEventController>();
  builder.Register<StreakEventScheduler>();
  builder.Register<StreakEventRewardClaimer>();
  builder.Register<StreakEventResultRecorder>();
}

REGISTER(EventUnlockConfiguration)
REGISTER(EventDurationConfiguration)
REGISTER(EventTierConfiguration)
REGISTER(StreakEventConfiguration)
REGISTER(ActiveStreakEvent)

}  // namespace Talvero::Commons::Events
