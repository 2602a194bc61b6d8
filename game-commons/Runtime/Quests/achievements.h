// Deeds that count for good, in steps: each one reached brings a reward, one after the other.
#pragma once

#include "commons/Runtime/Utilities/Timer/timers.h"
#include "game-commons/Runtime/Quests/quest-controller-base.h"

namespace Talvero::Ottrel::Commons::inline Quests {

// --- the document "AchievementSettings"

struct AchievementReward {
  int ApplicableTillTier = 0;  // for this step and those before it, counted from 1
  ResourceReward Reward;
  DESCRIBE(AchievementReward, (), ApplicableTillTier, Reward)
};
struct AchievementConfiguration {
  QuestType Type{};
  std::string DescriptionFormat;           // "{0}" in it becomes the target
  std::vector<int> Targets;                // what each step takes in all
  std::vector<AchievementReward> Rewards;  // the last one is for all further steps, too
  DESCRIBE(AchievementConfiguration, (), Type, DescriptionFormat, Targets, Rewards)
};
class AchievementSettings : public Object {
 public:
  std::vector<AchievementConfiguration> Achievements;
  DESCRIBE(AchievementSettings, (), Achievements)
};

// --- what is stored of one

class AchievementProgress : public StringIdEntityBase {
 public:
  QuestType Type{};
  int Progress = 0;
  int CurrentTierIndex = 0;       // how many steps were claimed
  DateTime LastProgressedDate{};  // the game day on which it last counted
  DESCRIBE(AchievementProgress, (StringIdEntityBase), Type, Progress, CurrentTierIndex, LastProgressedDate)
};
using AchievementProgressRepository = JsonFileRepository<std::string, AchievementProgress>;

// --- what is shown of one: its next step

struct AchievementContext : QuestContext {
  ResourceReward Reward;
  int ClaimedTiers = 0, Tiers = 0;
};

class AchievementController final : public QuestControllerBase<AchievementProgressRepository>, public IInitializable {
 public:
  void Initialize() override;
  std::vector<AchievementContext> GetAchievements() const;
  AchievementContext GetAchievement(QuestType type) const;
  // Of the next step. Nothing when it isn't reached. The caller gives it to the player.
  std::optional<ResourceReward> ClaimAchievementReward(QuestType type);
  bool IsAnyAchievementClaimable() const;

 private:
  const AchievementConfiguration* Find(QuestType type) const;  // nullptr when there is none
  std::shared_ptr<AchievementProgress> GetRecord(QuestType type) const { return repository->Get(NameOf(type)); }
  AchievementContext Describe(const AchievementConfiguration& achievement) const;
  void OnProgress(QuestType type, int amount);

  Needs<AchievementSettings> settings;
  Needs<ScheduleProvider> schedule;
  Needs<QuestMessageBus> quests;
};

}  // namespace Talvero::Ottrel::Commons::inline Quests
