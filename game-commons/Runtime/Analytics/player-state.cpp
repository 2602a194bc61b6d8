#include "game-commons/Runtime/Analytics/player-state.h"

#include "engine/data/json.h"
#include "game-commons/Runtime/Analytics/hero-names.h"

namespace Talvero::Ottrel::Commons::inline Analytics {

void PlayerStateAnalyticsProvider::FillPlayerState(EventParameters& list) const {
  standard->FillCurrencyParameters(list);
  FillCharacterStatsShortened(list);
  FillPlayerStats(list);
}

void PlayerStateAnalyticsProvider::FillPlayerStats(EventParameters& list) const {
  const Json::Members known{{"max_health", stats->GetStat(StatIds::MAX_HEALTH)},
                            {"attack_power", stats->GetStat(StatIds::ATTACK_POWER)}};
  list.push_back({"player_stats", Json(known).Print()});
}

void PlayerStateAnalyticsProvider::FillCharacterStats(const ActiveRun& run, EventParameters& list) const {
  Json::Members heroes;
  for (const Card& card : run.Deck.Cards)
    if (const auto hero = characters->Get(card.CharacterId))
      heroes.push_back(
          {HeroAnalyticsName(hero->Id), Json::Members{{"s", hero->ConfirmedStars}, {"lvl", hero->Level + 1}}});
  list.push_back({"heroes_taken", Json(std::move(heroes)).Print()});
}

void PlayerStateAnalyticsProvider::FillCharacterStatsShortened(EventParameters& list) const {
  Json::List heroes;
  for (const auto& one : catalogue->characters)
    if (const auto hero = characters->Get(one->id); hero && hero->ConfirmedStars > 0)
      heroes.push_back(fmt::format("{}_{}_{}", HeroAnalyticsName(hero->Id), hero->ConfirmedStars, hero->Level + 1));
  list.push_back({"heroes", Json(std::move(heroes)).Print()});
}

}  // namespace Talvero::Ottrel::Commons::inline Analytics
