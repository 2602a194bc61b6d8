#include "gameplay/Runtime/Rewards/earned-resources.h"

#include "engine/lists.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

ResourceAmount& AddTo(EarnedResources& list, const ResourceAmount& added) {
  ResourceAmount* known = FindBy(&ResourceAmount::ResourceId, added.ResourceId, list);
  if (!known) return list.emplace_back(added);
  known->Amount += added.Amount;
  return *known;
}

int AmountOf(const EarnedResources& list, std::string_view resourceId) {
  const ResourceAmount* known = FindBy(&ResourceAmount::ResourceId, resourceId, list);
  return known ? known->Amount : 0;
}

void ResourceAccumulator::Update(const ResourceAmount& amount) {
  if (amount.Amount < 0) return Log::Error("These aren't real resources, you can't take them away.");
  const ResourceAmount all = AddTo(*earned, amount);
  ResourceUpdated.Raise(all.ResourceId, all.Amount, amount.Amount);
}

ROOM_SERVICES(ResourceAccumulator)

}  // namespace Talvero::Ottrel::Gameplay
