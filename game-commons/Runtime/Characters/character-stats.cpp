#include "game-commons/Runtime/Characters/character-stats.h"

#include <tuple>

namespace Talvero::Ottrel::Commons::inline Characters {

void PlayerCharacterProvider::Initialize() {
  for (const auto& hero : catalogue->characters) {
    if (characters->Get(hero->id)) continue;
    const auto record = std::make_shared<PlayerCharacter>();
    record->Id = hero->id;
    record->ConfirmedStars = shards->CanUnlock(hero->rarity, ShardsOf(*tokens, hero->id));
    characters->Create(record);
  }
}

std::vector<std::shared_ptr<PlayerCharacter>> PlayerCharacterProvider::GetSorted() const {
  using Keys = std::tuple<bool, bool, int, int, Rarity>;
  std::vector<std::pair<Keys, std::shared_ptr<PlayerCharacter>>> sorted;
  for (const auto& hero : GetCharacters()) {
    const CharacterConfiguration* known = catalogue->TryGetCharacter(hero->Id);
    if (!known) continue;  // it has left the game
    sorted.emplace_back(hero->ConfirmedStars > 0 ? Keys(true, availability->CanGrow(hero->Id), hero->Level,
                                                        hero->ConfirmedStars, known->rarity)
                                                 : Keys(false, false, ShardsOf(*tokens, hero->Id), 0, known->rarity),
                        hero);
  }
  std::ranges::stable_sort(sorted, [](auto& a, auto& b) { return a.first > b.first; });
  std::vector<std::shared_ptr<PlayerCharacter>> heroes;
  for (auto& [keys, hero] : sorted) heroes.push_back(std::move(hero));
  return heroes;
}

const CharacterStats& PlayerCharacterProvider::GetStats(const std::string& characterId) {
  const PlayerCharacter& hero = *characters->Get(characterId);
  const auto [known, isNew] = stats.try_emplace(characterId);
  CharacterStats& result = known->second;
  if (!isNew && result.Level == hero.Level && result.Stars == hero.ConfirmedStars) return result;

  result = {.Level = hero.Level,
            .Stars = hero.ConfirmedStars,
            .BaseAttack = upgrades->BaseAttack,
            .BaseHealth = upgrades->BaseHealth};
  for (const CharacterLevelUpgradeConfiguration& level : upgrades->Levels) {
    if (level.Level > hero.Level) continue;
    result.BaseAttack += level.AttackBoost;
    result.BaseHealth += level.HealthBoost;
  }
  const auto& star = upgrades->StarOf(hero);
  result.TotalAttack = RoundToInt((star.AttackBoost + 1) * static_cast<float>(result.BaseAttack));
  result.TotalHealth = RoundToInt((star.HealthBoost + 1) * static_cast<float>(result.BaseHealth));
  return result;
}

ShardProgress PlayerCharacterProvider::GetShardProgress(const std::string& characterId) const {
  const Rarity rarity = catalogue->TryGetCharacter(characterId)->rarity;
  return shards->GetCost(rarity, characters->Get(characterId)->ConfirmedStars, ShardsOf(*tokens, characterId));
}

bool PlayerCharacterProvider::HasUnlockedCharacter(const std::string& characterId) const {
  const auto hero = characters->Get(characterId);
  return hero && hero->ConfirmedStars > 0;
}

}  // namespace Talvero::Ottrel::Commons::inline Characters
