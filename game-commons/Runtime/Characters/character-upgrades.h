// What heroes cost and gain as they grow. Levels are bought with gold and blueprints; stars come with shards.
#pragma once

#include "commons/Runtime/PlayerResources/player-resources.h"
#include "game-commons/Runtime/Characters/character-configuration.h"
#include "game-commons/Runtime/Characters/player-characters.h"
#include "metagame/Runtime/Commons/Resources/resource-settings.h"

namespace Talvero::Ottrel::Commons::inline Characters {

struct CharacterLevelUpgradeConfiguration {
  int Level = 0;  // that it buys
  int BlueprintCost = 0, GoldCost = 0;
  int HealthBoost = 0, AttackBoost = 0;
  DESCRIBE(CharacterLevelUpgradeConfiguration, (), Level, BlueprintCost, GoldCost, HealthBoost, AttackBoost)
};
struct CharacterStarUpgradeConfiguration {
  int StarLevel = 0;
  int LevelRequired = 0;                   // as players see it, from 1
  float HealthBoost = 0, AttackBoost = 0;  // 0.5 gives half as much again
  DESCRIBE(CharacterStarUpgradeConfiguration, (), StarLevel, LevelRequired, HealthBoost, AttackBoost)
};
class CharacterUpgrades : public Object {
 public:
  std::vector<CharacterLevelUpgradeConfiguration> Levels;     // 1, 2, 3 and so on
  std::vector<CharacterStarUpgradeConfiguration> StarLevels;  // from 0, the locked hero
  int BaseAttack = 0, BaseHealth = 0;

  int MaxStars() const { return static_cast<int>(StarLevels.size()) - 1; }
  const CharacterStarUpgradeConfiguration& StarOf(const PlayerCharacter& hero) const {
    return StarLevels.at(std::min(hero.ConfirmedStars, MaxStars()));
  }
  const CharacterLevelUpgradeConfiguration* NextLevel(const PlayerCharacter& hero) const;  // nullptr at the top
  DESCRIBE(CharacterUpgrades, (), Levels, StarLevels, BaseAttack, BaseHealth)
};

// A hero's way from one star to the next.
struct ShardProgress {
  int tokensInLevel = 0;                             // between the two
  int remainder = 0;                                 // of these, what the player has
  int previousLevelTokens = 0, nextLevelTokens = 0;  // in all
  int maxLevel = 0;
};
class HeroPullDefaults : public GachaPullDefaults {
 public:
  ShardProgress GetCost(Rarity rarity, int confirmedStars, int tokens) const;  // at the top star the last way, gone
  bool CanUnlock(Rarity rarity, int tokens) const { return tokens >= upgradeCosts.at(rarity).at(0); }
  DESCRIBE(HeroPullDefaults, (GachaPullDefaults))
};

class CharacterUpgradeAvailability final : public virtual Service {
 public:
  bool CanAffordLevel(const std::string& characterId) const;
  bool CanAffordStar(const std::string& characterId) const;
  bool CanGrow(const std::string& characterId) const {
    return CanAffordLevel(characterId) || CanAffordStar(characterId);
  }

 private:
  Needs<CharacterUpgrades> upgrades;
  Needs<HeroPullDefaults> shards;
  Needs<CharacterCollection> catalogue;
  Needs<PlayerCharacterRepository> characters;
  Needs<HeroTokenRepository> tokens;
  Needs<PlayerResourceHandler> balances;
  Needs<ResourceSettings> resources;
};

}  // namespace Talvero::Ottrel::Commons::inline Characters
