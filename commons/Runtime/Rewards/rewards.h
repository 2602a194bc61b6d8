// What the game hands out. Rewards are data: settings and documents hold them, and the code that claims them for the
// player turns them into balances.
#pragma once

#include "commons/names.h"
#include "commons/talvero.h"
#include "engine/data/assets.h"

namespace Engine {
class Sprite;
}

namespace Talvero::Commons::inline Rewards {

struct ResourceAmount {
  ResourceName ResourceId;
  int Amount = 0;
  bool operator==(const ResourceAmount&) const = default;
  DESCRIBE(ResourceAmount, (), ResourceId, Amount)
};

class IReward : public Object {
 public:
  virtual std::string RewardId() const = 0;
  DESCRIBE(IReward, ())
};

class ResourceReward : public IReward {
 public:
  std::string Id;  // only in collections; otherwise it goes by what it holds: "dynamic_gold_50"
  ResourceName ResourceId;
  int Amount = 0;
  ResourceReward() = default;
  ResourceReward(ResourceName resourceId, int amount) : ResourceId(std::move(resourceId)), Amount(amount) {}
  std::string RewardId() const override;
  // It may also be written as {"rewardId": "welcome", "resource": {"resourceId": "gold", "amount": 50}}.
  static constexpr std::pair<std::string_view, std::string_view> OtherNames[] = {{"rewardId", "Id"}, {"resource", ""}};
  DESCRIBE(ResourceReward, (IReward), Id, ResourceId, Amount)
};
void AddTo(std::vector<ResourceReward>& rewards, const ResourceReward& more);  // to the one of its resource, if any

// A time during which the player has as much of some resources as he likes.
class TimedReward : public IReward {
 public:
  std::string Id;
  std::vector<ResourceName> AffectedResources;
  int DurationInSeconds = 0, Multiplier = 0;
  AssetReference<Sprite> IconAddress;  // none: the icon of the first resource
  bool Stacking = false;               // makes a time that runs longer, instead of taking its place
  std::string RewardId() const override { return Id; }
  DESCRIBE(TimedReward, (IReward), Id, AffectedResources, DurationInSeconds, Multiplier, IconAddress, Stacking)
};

// So many draws from a table of prizes.
class GachaReward : public IReward {
 public:
  std::string Id;
  SurpriseTableName TableId;
  int Pulls = 0;
  AssetReference<Sprite> IconAddress;
  std::string RewardId() const override { return Id; }
  std::string ToString() const;
  DESCRIBE(GachaReward, (IReward), Id, TableId, Pulls, IconAddress)
};

// For a while, something may be bought more often.
class CostLimitMultiplierReward : public IReward {
 public:
  std::string id;
  int durationInSeconds = 0;
  PriceName affectedCost;
  int multiplier = 0;
  std::string RewardId() const override { return id; }
  DESCRIBE(CostLimitMultiplierReward, (IReward), id, durationInSeconds, affectedCost, multiplier)
};

// Rewards that others name by their id.
class RewardCollection : public Settings {
 public:
  std::vector<ResourceReward> rewards;
  std::vector<TimedReward> timedRewards;
  const ResourceReward* Get(std::string_view rewardId) const;  // nullptr when there is none
  const TimedReward* GetTimed(std::string_view rewardId) const;
  std::vector<std::string> GetAllIds() const;
  DESCRIBE(RewardCollection, (), rewards, timedRewards)
};

// What others are made like.
class RewardTemplates : public Settings {
 public:
  std::vector<ResourceReward> resourceRewardTemplates;
  std::vector<TimedReward> timedRewardTemplates;
  DESCRIBE(RewardTemplates, (), resourceRewardTemplates, timedRewardTemplates)
};

// One of several, the likelier the more it weighs.
struct WeightedReward {
  float weight = 0;
  ResourceReward reward;
  DESCRIBE(WeightedReward, (), weight, reward)
};

// What is given together.
struct RewardBundle {
  std::vector<ResourceReward> resourceRewards;
  std::vector<TimedReward> timedRewards;
  std::vector<const IReward*> Rewards() const;  // the timed ones first
  DESCRIBE(RewardBundle, (), resourceRewards, timedRewards)
};

}  // namespace Talvero::Commons::inline Rewards
