// Surprises: resources drawn from a table of chances.
#pragma once

#include "commons/Runtime/Rewards/rewards.h"
#include "commons/Runtime/Utilities/Numerics/random.h"
#include "engine/container.h"

namespace Talvero::Metagame::Commons::inline Gachas {

struct ResourceWeight {
  Talvero::ResourceName ResourceId;
  float Weight = 0;  // against the others of its table
  DESCRIBE(ResourceWeight, (), ResourceId, Weight)
};
struct ResourceGachaConfiguration {
  std::string TableId;
  std::vector<ResourceWeight> Weights;
  DESCRIBE(ResourceGachaConfiguration, (), TableId, Weights)
};
class ResourceGachaConfigurations : public Object {  // a document
 public:
  std::vector<ResourceGachaConfiguration> Configurations;
  DESCRIBE(ResourceGachaConfigurations, (), Configurations)
};

class ResourceGachaResolver final : public virtual Service {
 public:
  // One reward for each resource that was drawn, in the order in which they came first. Fails without its table.
  std::vector<ResourceReward> Resolve(const GachaReward& gacha);

 private:
  Needs<ResourceGachaConfigurations> tables;
  const std::shared_ptr<IRandom> random = Needs<RandomFactory>()->Create();
};

struct RootGachaBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Metagame::Commons::inline Gachas
