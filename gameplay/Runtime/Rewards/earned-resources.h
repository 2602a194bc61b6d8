// What the player earns during a run or a wave of balls. It is only counted then, and becomes the player's later: when
// the run ends, or the wave of balls.
#pragma once

#include "commons/Runtime/Rewards/rewards.h"
#include "engine/container.h"
#include "engine/event.h"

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

}  // namespace Talvero::Ottrel::Gameplay
