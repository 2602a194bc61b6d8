// Modifiers that the player owns for a while, such as those of a club card.
#pragma once

#include "commons/Runtime/Json/json-file-repository.h"
#include "game-commons/Runtime/Stats/stat-provider.h"
#include "game-commons/Runtime/Stats/stat-widgets.h"
#include "metagame/Runtime/Commons/Rewards/external-reward-claimer.h"

namespace Talvero::Ottrel::Commons::inline Stats {

class TimedStatModifier : public GuidEntityBase {
 public:
  std::shared_ptr<StatModifier> Modifier;
  DateTime Expiry;  // the last moment at which it counts
  DESCRIBE(TimedStatModifier, (GuidEntityBase), Modifier, Expiry)
};
using TimedStatModifiersRepository = JsonFileRepository<Guid, TimedStatModifier>;

class TimedStatModifierProvider final : public virtual Service, public IStatModifierProvider, public IInitializable {
 public:
  void Initialize() override;  // forgets those that are over
  StatModifierList Get() const override;

 private:
  Needs<TimedStatModifiersRepository> records;
  Needs<IDateTimeProvider> clock;
};

// Better stats for some time.
class TimedStatModifierReward : public IReward {
 public:
  TimeSpan span{};
  std::shared_ptr<StatModifier> statModifier;
  std::string RewardId() const override { return statModifier->StatId; }
  DESCRIBE(TimedStatModifierReward, (IReward), span, statModifier)
};

// One for each scene, so that the scene in which a reward is claimed hears of it.
class TimedStatRewardClaimer final : public virtual Service, public IExternalRewardClaimer {
 public:
  bool CanClaim(const IReward& reward) const override;
  Task<> ClaimAsync(std::shared_ptr<IReward> reward) override;

 private:
  Needs<TimedStatModifiersRepository> records;
  Needs<IDateTimeProvider> clock;
  Needs<StatModifierMessageBus> bus;
  Needs<StatWidgetHandler> widgets;
};

}  // namespace Talvero::Ottrel::Commons::inline Stats
