#include "metagame/Runtime/Commons/Gachas/resource-gacha.h"

#include "commons/Runtime/Json/json-bindings.h"
#include "engine/lists.h"

namespace Talvero::Metagame::Commons::inline Gachas {

// Null when chance falls behind the last weight, as it always does when all are 0.
static const ResourceWeight* Draw(const std::vector<ResourceWeight>& weights, IRandom& random) {
  float full = 0, total = 0;
  for (const ResourceWeight& entry : weights) full += entry.Weight;
  const float drawn = random.Next(0.f, full);
  for (const ResourceWeight& entry : weights)
    if (drawn < (total += entry.Weight)) return &entry;
  return nullptr;
}

std::vector<ResourceReward> ResourceGachaResolver::Resolve(const GachaReward& gacha) {
  const auto* table = FindBy(&ResourceGachaConfiguration::TableId, gacha.TableId, tables->Configurations);
  if (!table) throw std::invalid_argument("there is no gacha table \"" + gacha.TableId + "\"");
  std::vector<ResourceReward> rewards;
  for (int pull = 0; pull < gacha.Pulls; ++pull)
    if (const ResourceWeight* drawn = Draw(table->Weights, *random)) AddTo(rewards, {drawn->ResourceId, 1});
  return rewards;
}

void RootGachaBindings::Configure(Builder& builder) {
  RegisterJsonConfig<ResourceGachaConfigurations>(builder);
  builder.Register<ResourceGachaResolver>();
}

REGISTER(ResourceWeight)
REGISTER(ResourceGachaConfiguration)
REGISTER(ResourceGachaConfigurations)

}  // namespace Talvero::Metagame::Commons::inline Gachas
