#include "metagame/Runtime/Commons/Resources/resource-services.h"

#include "commons/Runtime/Json/json-bindings.h"

namespace Talvero::Metagame::Commons::inline Resources {

// Also gives players of earlier versions what is new.
class DefaultPlayerResourceInitializer final : public virtual Service, public IInitializable {
  void Initialize() override {
    for (const ResourceAmount& first : defaults->Amounts)
      if (!balances->GetPlayerResource(first.ResourceId)) balances->Update(first.ResourceId, first.Amount);
  }

  Needs<DefaultPlayerResources> defaults;
  Needs<PlayerResourceHandler> balances;
};

void DailyResourceReplenishService::Initialize() {
  Replenish();
  days->OnDayStarted().Add(*this, [this](DateTime) { Replenish(); });
}

// A day on which the player had enough is over without a gift.
void DailyResourceReplenishService::Replenish() {
  for (const Resource& resource : resources->GetAll()) {
    if (resource.DailyReplenishAmount < 1) continue;
    const auto balance = balances->GetPlayerResource(resource.Id);
    const DateTime last =
        balance ? balance->LastDailyReplenish.value_or(settings->OriginDateUtc) : settings->OriginDateUtc;
    const int64_t passed = days->DaysSince(last);
    if (passed < 1) continue;
    const int64_t missing = resource.DailyReplenishThreshold - int64_t(balance ? balance->Amount : 0);
    const int64_t share = std::min(missing, passed * resource.DailyReplenishAmount);
    if (share > 0)
      balances->Update(resource.Id, static_cast<int>(share),
                       {.changeContext = ResourceChangeContext{.Source = "daily_replenish"}, .fromSystem = true});
    else
      balances->Update(resource.Id, 0, {.fromSystem = true});
  }
}

class ResourceRefreshService final : public virtual Service, public IInitializable, public ITickable {
  void Initialize() override { Tick(); }
  void Tick() override {
    for (const Resource* resource : refilling) Refill(*resource);
  }

  void Refill(const Resource& resource) {
    const auto balance = balances->GetPlayerResource(resource.Id);
    if (!balance || balance->Amount >= resource.ReplenishThreshold) return;
    const DateTime now = clock->UtcNow();
    if (!balance->NextRefill || *balance->NextRefill > now) return;
    const int64_t due = (now - *balance->NextRefill) / std::chrono::seconds(resource.FillRateSeconds) + 1;
    const int64_t missing = resource.ReplenishThreshold - balance->Amount;
    balances->Update(resource.Id, static_cast<int>(std::min(missing, due)), {.fromSystem = true});
  }

  static std::vector<const Resource*> Refilling(const IReadOnlyResourceRepository& resources) {
    std::vector<const Resource*> refilling;
    for (const Resource& resource : resources.GetAll())
      if (resource.FillRateSeconds > 0) refilling.push_back(&resource);
    return refilling;
  }

  Needs<PlayerResourceHandler> balances;
  Needs<IReadOnlyResourceRepository> resources;
  Needs<IDateTimeProvider> clock;
  const std::vector<const Resource*> refilling = Refilling(*resources);
};

void ResourcesBindings::Configure(Builder& builder) {
  RegisterJsonConfig<DefaultPlayerResources>(builder);
  builder.Register<DefaultPlayerResourceInitializer>();
  builder.Register<InfiniteEnergyHandler>();
  builder.Register<SeenAmounts>();
  builder.Register<ResourceRefreshService>();
}

REGISTER(DefaultPlayerResources)

}  // namespace Talvero::Metagame::Commons::inline Resources
