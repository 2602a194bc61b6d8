// How strong the player's heroes are.
#pragma once

#include "game-commons/Runtime/Characters/character-upgrades.h"

namespace Talvero::Ottrel::Commons::inline Characters {

struct CharacterStats {
  int Level = 0, Stars = 0;  // that they were worked out for
  int BaseAttack = 0, BaseHealth = 0;
  int TotalAttack = 0, TotalHealth = 0;  // with what its stars add
};

class PlayerCharacterProvider final : public virtual Service, public IInitializable {
 public:
  void Initialize() override;  // every hero gets its record, and is unlocked when there are shards enough

  const std::vector<std::shared_ptr<PlayerCharacter>>& GetCharacters() const { return characters->GetAll(); }
  // As collections show them: those that can grow now, then the strongest; locked ones last.
  std::vector<std::shared_ptr<PlayerCharacter>> GetSorted() const;
  // They stay where they are and follow the hero as it grows.
  const CharacterStats& GetStats(const std::string& characterId);
  ShardProgress GetShardProgress(const std::string& characterId) const;  // on the way to its next star
  bool HasUnlockedCharacter(const std::string& characterId) const;

 private:
  Needs<CharacterCollection> catalogue;
  Needs<CharacterUpgrades> upgrades;
  Needs<HeroPullDefaults> shards;
  Needs<PlayerCharacterRepository> characters;
  Needs<HeroTokenRepository> tokens;
  Needs<CharacterUpgradeAvailability> availability;
  std::map<std::string, CharacterStats> stats;
};

}  // namespace Talvero::Ottrel::Commons::inline Characters
