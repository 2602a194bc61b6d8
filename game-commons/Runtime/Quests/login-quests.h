// Calendars with a gift for each day on which the player comes. Days need not follow each other, and gifts wait until
// they are claimed.
#pragma once

#include "commons/Runtime/Utilities/Timer/timers.h"
#include "game-commons/Runtime/Quests/quest-controller-base.h"

namespace Talvero::Ottrel::Commons::inline Quests {

// --- the document "LoginQuestsSettings"

struct LoginQuestReward {  // of a day
  std::vector<ResourceReward> ResourceRewards;
  std::vector<GachaReward> GachaRewards;
  DESCRIBE(LoginQuestReward, (), ResourceRewards, GachaRewards)
};
struct LoginQuestConfigurations {
  std::string Id, DisplayName;
  std::vector<LoginQuestReward> Rewards;
  bool CanReset = false;  // it starts over on the day after its last gift was claimed
  DESCRIBE(LoginQuestConfigurations, (), Id, DisplayName, Rewards, CanReset)
};
class LoginQuestsSettings : public Object {
 public:
  std::vector<LoginQuestConfigurations> Configurations;
  DESCRIBE(LoginQuestsSettings, (), Configurations)
};

// --- what is stored of a calendar

class LoginQuestsProgress : public StringIdEntityBase {
 public:
  std::vector<DateTime> SeenDates;  // on which the player came: no more than there are gifts
  int ClaimedDays = 0;              // from the first one on
  DESCRIBE(LoginQuestsProgress, (StringIdEntityBase), SeenDates, ClaimedDays)
};
using LoginQuestsProgressRepository = JsonFileRepository<std::string, LoginQuestsProgress>;

struct LoginQuestRewardContext {
  LoginQuestReward Reward;
  QuestRewardState State{};
};

class LoginQuestsController final : public virtual Service, public IInitializable {
 public:
  void Initialize() override;
  bool TryReset(std::string_view id);                                    // whether it has started over
  std::vector<LoginQuestRewardContext> GetContext(std::string_view id);  // of all days
  // Of all days that are ready; fails when none is. The caller gives them to the player.
  std::vector<LoginQuestReward> ClaimRewards(std::string_view id);

  bool AreRewardsClaimable() const;
  bool AreRewardsClaimable(std::string_view id) const;

 private:
  const LoginQuestConfigurations* Find(std::string_view id) const;  // nullptr when there is none
  const LoginQuestConfigurations& GetConfiguration(std::string_view id) const;
  std::shared_ptr<LoginQuestsProgress> GetOrStart(const LoginQuestConfigurations& calendar);
  std::shared_ptr<LoginQuestsProgress> Start(const LoginQuestConfigurations& calendar);
  DateTime Today() const;
  void OnLogin();

  Needs<LoginQuestsSettings> settings;
  Needs<LoginQuestsProgressRepository> repository;
  Needs<ScheduleProvider> schedule;
  Needs<QuestMessageBus> quests;
};

}  // namespace Talvero::Ottrel::Commons::inline Quests
