// Sets of tasks that start over with each day or week. A task that is done brings trophies, and trophies open chests.
#pragma once

#include "commons/Runtime/Engine/serializable-time-span.h"
#include "commons/Runtime/Utilities/Timer/timers.h"
#include "game-commons/Runtime/Quests/quest-controller-base.h"

namespace Talvero::Ottrel::Commons::inline Quests {

// --- the document "TimedQuestSettings"

struct SingleTierQuestConfiguration {
  QuestType Type{};
  std::string Description;
  bool DescriptionIsFormat = false;  // "{0}" in it becomes the target
  int Target = 0;
  DESCRIBE(SingleTierQuestConfiguration, (), Type, Description, DescriptionIsFormat, Target)
};
struct TimedQuestConfiguration {
  int RewardedTrophies = 0;
  SingleTierQuestConfiguration Quest;
  DESCRIBE(TimedQuestConfiguration, (), RewardedTrophies, Quest)
};
struct TimedQuestRewardTier {  // a chest
  int RequiredTrophies = 0;
  std::vector<ResourceReward> ResourceRewards;
  std::vector<GachaReward> GachaRewards;
  DESCRIBE(TimedQuestRewardTier, (), RequiredTrophies, ResourceRewards, GachaRewards)
};
struct TimedQuestsConfiguration {
  std::string Id, DisplayName;
  SerializableTimeSpan Duration;
  std::vector<TimedQuestConfiguration> TimedQuests;  // each type once
  std::vector<TimedQuestRewardTier> RewardTiers;     // one at least, and the last one takes the most trophies
  DESCRIBE(TimedQuestsConfiguration, (), Id, DisplayName, Duration, TimedQuests, RewardTiers)
};
class TimedQuestSettings : public Object {
 public:
  std::vector<TimedQuestsConfiguration> TimedQuests;
  DESCRIBE(TimedQuestSettings, (), TimedQuests)
};

// --- what is stored of a set

struct TimedQuestProgress {
  QuestType Type{};
  int CurrentProgress = 0;
  DESCRIBE(TimedQuestProgress, (), Type, CurrentProgress)
};
class TimedQuestsProgress : public StringIdEntityBase {
 public:
  DateTime ProgressResetDate{};  // when it starts over
  int CurrentTrophies = 0;
  int ClaimedTrophies = 0;  // chests that take as many or fewer have been opened
  std::vector<TimedQuestProgress> InProgressQuests;
  std::vector<QuestType> ClaimedQuests;
  DESCRIBE(TimedQuestsProgress, (StringIdEntityBase), ProgressResetDate, CurrentTrophies, ClaimedTrophies,
           InProgressQuests, ClaimedQuests)
};
using TimedQuestsProgressRepository = JsonFileRepository<std::string, TimedQuestsProgress>;

// --- what is shown of it

struct TimedQuestProgressContext : QuestContext {
  int RewardedTrophies = 0;
};
struct TimedQuestsRewardTiersContext {
  std::vector<TimedQuestRewardTier> Tiers;
  std::vector<QuestRewardState> TierStates;
  int CurrentTrophies = 0;
};

struct QuestClaimed {  // news
  std::string Set;
  int Trophies = 0;
};

// Fails for a set that there isn't, and for whatever can't be claimed.
class TimedQuestsController final : public QuestControllerBase<TimedQuestsProgressRepository>, public IInitializable {
 public:
  void Initialize() override;
  void Refresh();                     // starts all sets over whose time is up
  void Refresh(std::string_view id);  // the same for one
  TimeSpan TimeToComplete(std::string_view id) const;

  std::vector<TimedQuestProgressContext> GetProgress(std::string_view id) const;
  TimedQuestProgressContext ClaimQuestProgress(std::string_view id, QuestType type);

  TimedQuestsRewardTiersContext GetRewardContext(std::string_view id) const;
  std::vector<TimedQuestRewardTier> ClaimRewards(std::string_view id);  // the caller gives them to the player

  bool AreQuestsActionable() const;  // whether anything can be claimed
  bool AreQuestsActionable(std::string_view id) const;

 private:
  using Configuration = TimedQuestsConfiguration;
  using Progress = TimedQuestsProgress;

  const Configuration* Find(std::string_view id) const;  // nullptr when there is none
  const Configuration& GetConfiguration(std::string_view id) const;
  std::shared_ptr<Progress> GetRecord(std::string_view id) const;
  bool IsRunning(const Progress& progress) const;
  void OnProgress(QuestType type, int amount);

  Needs<TimedQuestSettings> settings;
  Needs<IDateTimeProvider> clock;
  Needs<ScheduleProvider> schedule;
  Needs<QuestMessageBus> quests;
  Needs<News> news;
};

}  // namespace Talvero::Ottrel::Commons::inline Quests
