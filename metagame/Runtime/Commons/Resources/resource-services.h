// What the player gets without doing anything: a first balance, a share each day, and one more of what refills by the
// clock.
#pragma once

#include "commons/Runtime/PlayerResources/player-resources.h"
#include "commons/Runtime/Rewards/rewards.h"
#include "commons/Runtime/Utilities/Timer/timers.h"
#include "metagame/Runtime/Commons/Resources/resource-settings.h"

namespace Talvero::Metagame::Commons::inline Resources {

class DefaultPlayerResources : public Object {  // a document
 public:
  std::vector<ResourceAmount> Amounts;
  DESCRIBE(DefaultPlayerResources, (), Amounts)
};

// Runs while the player is in the menu; days that began meanwhile are made up for.
class DailyResourceReplenishService final : public virtual Service, public IInitializable {
 public:
  void Initialize() override;

 private:
  void Replenish();

  Needs<PlayerResourceHandler> balances;
  Needs<IReadOnlyResourceRepository> resources;
  Needs<DailyTimerService> days;
  Needs<TimeSettings> settings;
};

// What the player's purses showed last, in whatever scene. Before that: what he had when the game started.
class SeenAmounts final : public virtual Service, public IInitializable {
 public:
  void Initialize() override {
    for (const auto& resource : resources->GetAll())
      amounts[resource.Id] = balances->GetAdjustedResourceAmount(resource.Id);
  }
  std::map<std::string, int> amounts;

 private:
  Needs<IReadOnlyResourceRepository> resources;
  Needs<PlayerResourceHandler> balances;
};

class InfiniteEnergyHandler final : public virtual Service {
 public:
  bool HasInfiniteEnergy(DateTime& expirationTime) const {
    return infinite->IsInfinite(settings->energyResourceId, expirationTime);
  }

 private:
  Needs<PlayerResourceMultiplierHandler> infinite;
  Needs<ResourceSettings> settings;
};

struct ResourcesBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Metagame::Commons::inline Resources
