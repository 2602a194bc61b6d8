// What is stored of each hero that the player has met.
#pragma once

#include "commons/Runtime/Json/json-file-repository.h"

namespace Talvero::Ottrel::Commons::inline Characters {

class PlayerCharacter : public StringIdEntityBase {
 public:
  int Level = 0;           // bought so far: players see one more
  int Stars = 1;           // of players who began before there were shards
  int ConfirmedStars = 0;  // 0: locked
  DESCRIBE(PlayerCharacter, (StringIdEntityBase), Level, Stars, ConfirmedStars)
};
using PlayerCharacterRepository = JsonFileRepository<std::string, PlayerCharacter>;

// A hero's shards. They are never spent: so many of them are a star.
class HeroToken : public StringIdEntityBase {
 public:
  int Amount = 0;
  DESCRIBE(HeroToken, (StringIdEntityBase), Amount)
};
using HeroTokenRepository = JsonFileRepository<std::string, HeroToken>;

int ShardsOf(const HeroTokenRepository& tokens, const std::string& characterId);

}  // namespace Talvero::Ottrel::Commons::inline Characters
