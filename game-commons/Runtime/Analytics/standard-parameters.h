// What analytics know of every player: what he has bought, and what he owns.
#pragma once

#include "commons/Runtime/Analytics/cloud-events.h"
#include "commons/Runtime/PlayerResources/player-resources.h"
#include "commons/Runtime/Purchasing/purchase-history.h"
#include "game-commons/Runtime/Characters/character-configuration.h"
#include "game-commons/Runtime/Events/events.h"
#include "metagame/Runtime/Commons/Resources/resource-settings.h"

namespace Talvero::Ottrel::Commons::inline Analytics {

// When the player has accepted the terms; the smallest date until then.
class RegistrationDateProvider final : public virtual Service {
 public:
  static constexpr std::string_view Preference = "TERMS_ACCEPTED_DATE";
  DateTime GetRegistrationDate() const;
};

// How analytics call what can be owned.
class AnalyticsCurrencyIdMapper final : public virtual Service {
 public:
  std::string GetId(std::string_view resourceId) const;  // empty for what is no currency

 private:
  Needs<IReadOnlyResourceRepository> resources;
};

class AnalyticsStandardParameterProducer final : public virtual Service, public IAnalyticsStandardParameterProducer {
 public:
  void FillStandardParameters(EventParameters& list) override;
  void FillCurrencyParameters(EventParameters& list) override;

 private:
  int AmountOf(std::string_view resourceId) const;
  std::string BalancesOf(const std::vector<std::string>& resourceIds) const;  // as JSON

  Needs<IAPInfoProvider> purchases;
  Needs<PlayerResourceHandler> balances;
  Needs<ResourceSettings> resources;
  Needs<CharacterCollection> heroes;
  Needs<Events::EventCollection> events;
  Needs<AnalyticsCurrencyIdMapper> names;
};

}  // namespace Talvero::Ottrel::Commons::inline Analytics
