/*
 * Counts deeds by quest type and hands out the rewards of their steps in order. Progress messages
 * from the bus add to one record for each type that has an achievement, and SaveChanges runs when
 * the bus reports that it has settled. Claiming moves the step index but leaves the total alone,
 * so one big gain can reach several steps, which are then claimed one call at a time.
 */
#include "game-commons/Runtime/Quests/achievements.h"

#include "engine/data/describe.h"
#include "engine/lists.h"
#include "game-commons/currency-formatter.h"

namespace Talvero::Ottrel::Commons::inline Quests {

void AchievementController::Initialize() {
  quests->Progress.Add(*this, [this](QuestType type, int amount) { OnProgress(type, amount); });
  quests->Settled.Add(*this, [this] { SaveChanges(); });
}

const AchievementConfiguration* AchievementController::Find(QuestType type) const {
  return FindBy(&AchievementConfiguration::Type, type, settings->Achievements);
}

// --- counting

static int SumWithoutOverflow(int a, int b) {
  // Adds in 64 bits, since an int sum would overflow before it could be capped: 2147483647 + 5
  // stays 2147483647. Only the upper end is capped.
  return static_cast<int>(std::min<int64_t>(int64_t{a} + b, std::numeric_limits<int>::max()));
}

void AchievementController::OnProgress(QuestType type, int amount) {
  if (!Find(type)) return;
  const DateTime today = schedule->GetScheduleStartTime(std::chrono::days(1));
  // A login counts once per game day, so a record already dated today or later ignores it. Other
  // types add each message.
  if (const auto progress = GetRecord(type)) {
    // In earlier versions a day began at six.
    if (type == QuestType::Login && progress->LastProgressedDate >= today) return;
    progress->LastProgressedDate = today;
    progress->Progress = SumWithoutOverflow(progress->Progress, amount);
    return RequireSave();
  }
  // The first message of a type creates its record. Its id must be the name of the type, as
  // GetRecord looks it up by that.
  const auto progress = std::make_shared<AchievementProgress>();
  progress->Id = NameOf(type);
  progress->Type = type;
  progress->Progress = amount;
  progress->LastProgressedDate = today;
  repository->Update(progress);
}

// --- steps

static const ResourceReward& RewardOf(const AchievementConfiguration& achievement, int tierIndex) {
  // The index counts from 0 and the limit from 1. With limits 3 and 5, indexes 0 to 2 get the
  // first reward, 3 and 4 the second, and from 5 on the fallback gives the second again. The first
  // match wins, so limits must rise along the list, and Rewards must not be empty.
  for (const AchievementReward& reward : achievement.Rewards)
    if (reward.ApplicableTillTier > tierIndex) return reward.Reward;
  return achievement.Rewards.back().Reward;
}

static bool IsReached(const AchievementConfiguration& achievement, const AchievementProgress& progress) {
  const auto tier = static_cast<size_t>(progress.CurrentTierIndex);
  // Past the last step nothing is reached any more, however high the total. The bound has to be
  // tested first, as it guards the access to Targets.
  return tier < achievement.Targets.size() && progress.Progress >= achievement.Targets[tier];
}

AchievementContext AchievementController::Describe(const AchievementConfiguration& achievement) const {
  const auto record = GetRecord(achievement.Type);
  // Without a record, the defaults show the first step at 0.
  const AchievementProgress progress = record ? *record : AchievementProgress();
  const int tiers = static_cast<int>(achievement.Targets.size());
  const bool isCompleted = progress.CurrentTierIndex >= tiers;
  // When all steps are claimed, the last target stays on show as fulfilled. This needs at least
  // one target.
  const int target = isCompleted ? achievement.Targets.back() : achievement.Targets[progress.CurrentTierIndex];
  using enum QuestState;
  // The total runs on across steps: with targets 10 and 50, one step claimed and 30 counted, it
  // shows 30 of 50. At 70 it shows 50 of 50, as Claimable.
  return {{.Type = achievement.Type,
           .Description = fmt::format(fmt::runtime(achievement.DescriptionFormat), FormatShortAmount(target)),
           .CurrentProgress = std::clamp(isCompleted ? target : progress.Progress, 0, target),
           .RequiredProgress = target,
           .State = isCompleted                        ? Claimed
                    : IsReached(achievement, progress) ? Claimable
                                                       : InProgress},
          RewardOf(achievement, progress.CurrentTierIndex),
          std::min(progress.CurrentTierIndex, tiers),
          tiers};
}

std::vector<AchievementContext> AchievementController::GetAchievements() const {
  std::vector<AchievementContext> all;
  for (const AchievementConfiguration& achievement : settings->Achievements) all.push_back(Describe(achievement));
  return all;
}

AchievementContext AchievementController::GetAchievement(QuestType type) const {
  if (const AchievementConfiguration* achievement = Find(type)) return Describe(*achievement);
  throw std::invalid_argument("There is no achievement for " + NameOf(type));
}

bool AchievementController::IsAnyAchievementClaimable() const {
  return std::ranges::any_of(settings->Achievements, [this](auto& achievement) {
    const auto progress = GetRecord(achievement.Type);
    return progress && IsReached(achievement, *progress);
  });
}

// Claims a single step. Each refusal logs an error and returns before the record is touched.
std::optional<ResourceReward> AchievementController::ClaimAchievementReward(QuestType type) {
  const auto refuse = [](const std::string& why) {
    Log::Error("{}", why);
    return std::nullopt;
  };
  const std::string name = NameOf(type);
  const AchievementConfiguration* achievement = Find(type);
  if (!achievement) return refuse("Tried to claim achievement reward for quest type " + name + " without config");
  const auto progress = GetRecord(type);
  if (!progress) return refuse("Tried to claim achievement reward for " + name + " without progress");
  const int tier = progress->CurrentTierIndex, last = static_cast<int>(achievement->Targets.size()) - 1;
  if (tier > last)
    return refuse(
        fmt::format("Tried to claim achievement reward for {} at tier {} but max tier is {}", name, tier, last));
  if (!IsReached(*achievement, *progress))
    return refuse(fmt::format("Tried to claim achievement reward for {} at {} of {}", name, progress->Progress,
                              achievement->Targets[tier]));
  ++progress->CurrentTierIndex;
  repository->Update(progress);
  // Uses the index from before the increment, so that the reward belongs to the step just claimed
  // and not to the next.
  return RewardOf(*achievement, tier);
}

REGISTER(AchievementReward)
REGISTER(AchievementConfiguration)
REGISTER(AchievementSettings)
REGISTER(AchievementProgress)

}  // namespace Talvero::Ottrel::Commons::inline Quests
