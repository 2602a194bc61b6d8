#include "game-commons/Runtime/Characters/character-upgrades.h"

#include "engine/data/describe.h"

namespace Talvero::Ottrel::Commons::inline Characters {

const CharacterLevelUpgradeConfiguration* CharacterUpgrades::NextLevel(const PlayerCharacter& hero) const {
  for (const auto& row : Levels)
    if (row.Level == hero.Level + 1) return &row;
  return nullptr;
}

ShardProgress HeroPullDefaults::GetCost(Rarity rarity, int confirmedStars, int tokens) const {
  const std::vector<int>& costs = upgradeCosts.at(rarity);
  const int top = static_cast<int>(costs.size()), star = std::min(confirmedStars, top - 1);
  ShardProgress way;
  way.previousLevelTokens = star == 0 ? 0 : costs[star - 1];
  way.nextLevelTokens = costs.at(star);
  way.tokensInLevel = way.nextLevelTokens - way.previousLevelTokens;
  way.remainder = confirmedStars < top ? tokens - way.previousLevelTokens : way.tokensInLevel;
  way.maxLevel = top;
  return way;
}

bool CharacterUpgradeAvailability::CanAffordLevel(const std::string& characterId) const {
  const auto* next = upgrades->NextLevel(*characters->Get(characterId));
  if (!next) return false;
  const auto gold = balances->GetPlayerResource(resources->goldResourceId);
  const auto blueprints = balances->GetPlayerResource(catalogue->TryGetCharacter(characterId)->upgradeCurrency);
  return (gold ? gold->Amount : 0) >= next->GoldCost && blueprints && blueprints->Amount >= next->BlueprintCost;
}

bool CharacterUpgradeAvailability::CanAffordStar(const std::string& characterId) const {
  const auto hero = characters->Get(characterId);
  if (hero->ConfirmedStars >= upgrades->MaxStars()) return false;
  const auto& next = upgrades->StarLevels[hero->ConfirmedStars + 1];
  const auto& costs = shards->upgradeCosts.at(catalogue->TryGetCharacter(characterId)->rarity);
  return hero->Level + 1 >= next.LevelRequired && ShardsOf(*tokens, characterId) >= costs.at(hero->ConfirmedStars);
}

REGISTER(CharacterLevelUpgradeConfiguration)
REGISTER(CharacterStarUpgradeConfiguration)
REGISTER(CharacterUpgrades)
REGISTER(HeroPullDefaults)

}  // namespace Talvero::Ottrel::Commons::inline Characters
