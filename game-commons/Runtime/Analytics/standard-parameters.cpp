#include "game-commons/Runtime/Analytics/standard-parameters.h"

#include "engine/application.h"
#include "engine/data/json.h"
#include "engine/data/preferences.h"
#include "game-commons/Runtime/Analytics/hero-names.h"

namespace Talvero::Ottrel::Commons::inline Analytics {

DateTime RegistrationDateProvider::GetRegistrationDate() const {
  int month = 0, day = 0, year = 0, hour = 0, minute = 0, second = 0;
  const std::string accepted = Preferences::GetText(Preference);  // "12/24/2026 04:10:00"
  if (std::sscanf(accepted.c_str(), "%d/%d/%4d %d:%d:%d", &month, &day, &year, &hour, &minute, &second) != 6) return {};
  if (year < 1 || !(std::chrono::year(year) / month / day).ok()) return {};
  return MakeDate(year, month, day, std::chrono::seconds(hour * 3600 + minute * 60 + second));
}

std::string AnalyticsCurrencyIdMapper::GetId(std::string_view resourceId) const {
  const Resource* resource = resources->Get(resourceId);
  if (!resource || resource->Type != ResourceType::Currency) return "";
  return HeroCurrencyAnalyticsName(resource->AnalyticsKey.empty() ? resource->Id : resource->AnalyticsKey);
}

int AnalyticsStandardParameterProducer::AmountOf(std::string_view resourceId) const {
  const auto balance = balances->GetPlayerResource(resourceId);
  return balance ? balance->Amount : 0;
}

void AnalyticsStandardParameterProducer::FillStandardParameters(EventParameters& list) {
  const DateTime first = purchases->FirstPurchaseDate();
  const bool hasBought = first != FromUnixSeconds(0);
  list.push_back({"first_purchase_date", hasBought ? MakeDateString(first) : std::string()});
  list.push_back({"money_spent", purchases->MoneySpent(), "{:.2f}"});
  list.push_back({"num_purchase", purchases->NumPurchases()});
  list.push_back({"game_version", std::string(Application::Version())});
  list.push_back({"energy", AmountOf(resources->energyResourceId)});
  list.push_back({"inventory_coins", AmountOf(resources->goldResourceId)});
}

std::string AnalyticsStandardParameterProducer::BalancesOf(const std::vector<std::string>& resourceIds) const {
  std::map<std::string, int> amounts;
  for (const std::string& id : resourceIds) amounts[names->GetId(id)] = AmountOf(id);
  return WriteJson(amounts);
}

void AnalyticsStandardParameterProducer::FillCurrencyParameters(EventParameters& list) {
  std::vector<std::string> shards, blueprints, entries;
  for (const auto& hero : heroes->characters) {
    shards.push_back(hero->shardCurrency);
    blueprints.push_back(hero->upgradeCurrency);
  }
  for (const Events::Event& event : events->Events)
    for (const CostPtr& cost : event.EntryCosts.Costs)
      if (const auto* currency = dynamic_cast<const CurrencyCost*>(cost.get())) {
        entries.push_back(currency->ResourceId);
        break;
      }
  list.push_back({"inventory_core_currencies",
                  BalancesOf({resources->gemsResourceId, resources->goldResourceId, resources->energyResourceId})});
  list.push_back({"inventory_shards", BalancesOf(shards)});
  list.push_back({"inventory_beans", BalancesOf(blueprints)});
  list.push_back({"inventory_event_currencies", BalancesOf(entries)});
}

}  // namespace Talvero::Ottrel::Commons::inline Analytics
