// What is earned while somebody plays. It is only counted then, and becomes the player's later: when the run ends, or
// the wave of balls.
#pragma once

#include "commons/Runtime/Engine/message-bus.h"
#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "engine/container.h"
#include "game-commons/Runtime/Runs/active-run.h"
#include "game-commons/Runtime/Worlds/world-configuration.h"

namespace Talvero::Ottrel::Gameplay {

// One entry for each resource, in the order in which they were earned first. A scope registers the list that it counts
// in: in a room that is the run's own.
using EarnedResources = std::vector<ResourceAmount>;
ResourceAmount& AddTo(EarnedResources& list, const ResourceAmount& added);  // gives all there is of it now
int AmountOf(const EarnedResources& list, std::string_view resourceId);

class ResourceAccumulator final : public virtual Service {
 public:
  void Update(const ResourceAmount& amount);
  int GetCurrent(std::string_view resourceId) const { return AmountOf(*earned, resourceId); }
  Event<const std::string&, int, int> ResourceUpdated;  // its id, all of it now, how much was added

 private:
  Needs<EarnedResources> earned;
};

// What a room gives that was won without a scratch and with throws to spare.
class RewardConfigurations : public Object {
 public:
  std::vector<ResourceAmount> roomRewards;
  DESCRIBE(RewardConfigurations, (), roomRewards)
};

// Found in the room. The amount pops up there.
struct ResourceFoundContext {
  ResourceAmount Found;
  Vec2 Position{0};
};

// Something in the room gives a reward of the reward collection.
struct GameplayRewardKeyContext {
  std::string RewardId;
  Vec2 Position{0};
  bool ShowPop = false;  // the amount pops up there
};

// Earned while the room is played, until the next physics step adds it to the run. It is told then.
struct GameplayRewardContext {
  ResourceAmount Reward;
  bool ShowPop = false;
  Vec2 Position{0};
};
using GameplayRewards = ReferenceContextCollectionBase<GameplayRewardContext>;

// What a kind of run brings when it ends, beside what was found on the way.
struct IRunTypeRewardHandler {
  virtual std::optional<std::vector<ResourceAmount>> TryGetRewards(RunType type, bool win) = 0;  // none: not my kind
};

// For how far it came: rooms count from 0.
int CalculateGold(const WorldRewardConfiguration& rewards, int worldIndex, int roomIndex);

// Told once what a run has earned is the player's.
struct IRunRewardsListener {
  virtual void OnRunRewardsGranted(bool win) = 0;
};

}  // namespace Talvero::Ottrel::Gameplay
