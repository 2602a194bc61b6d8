// Lets heroes grow: levels are bought, stars confirmed, and new heroes unlocked.
#pragma once

#include "commons/Runtime/News/news.h"
#include "game-commons/Runtime/Characters/character-stats.h"
#include "game-commons/Runtime/Stats/stat-modifier-bus.h"

namespace Talvero::Ottrel::Commons::inline Characters {

// News of heroes that grow.
struct HeroUpgraded {
  std::string Hero;
  int Level = 0;  // from 0
  int AttackGain = 0, HealthGain = 0;
  std::string Currency;  // besides gold
  int Cost = 0;          // in it
};
struct HeroAscended {
  std::string Hero;
  int Stars = 0, AttackGain = 0, HealthGain = 0;
};
struct HeroUnlocked {
  std::string Hero;
};

class CharacterController final : public virtual Service, public IInitializable {
 public:
  void Initialize() override;  // unlocks heroes for whose welcome the game ended

  // Each gives the hero's new stats, or nullptr when nothing could be done.
  const CharacterStats* PurchaseCharacterLevel(const std::string& characterId);
  const CharacterStats* PurchaseCharacterStar(const std::string& characterId);
  const CharacterStats* UnlockCharacter(const std::string& characterId);  // with any number of shards

  Event<const PlayerCharacter&, const CharacterStats&> CharacterUpgraded;

 private:
  // What a star has added.
  struct StarGain {
    const CharacterStats& stats;
    int attack, health;
  };
  StarGain Ascend(const std::shared_ptr<PlayerCharacter>& hero, int stars);
  void SendStats(int attack, int health);  // the player's stats are worked out anew

  Needs<CharacterCollection> catalogue;
  Needs<PlayerCharacterRepository> characters;
  Needs<PlayerCharacterProvider> provider;
  Needs<CharacterUpgrades> upgrades;
  Needs<CharacterUpgradeAvailability> availability;
  Needs<HeroPullDefaults> shards;
  Needs<HeroTokenRepository> tokens;
  Needs<PlayerResourceHandler> balances;
  Needs<ResourceSettings> resources;
  Needs<StatModifierMessageBus> statChanges;
  Needs<News> news;
};

}  // namespace Talvero::Ottrel::Commons::inline Characters
