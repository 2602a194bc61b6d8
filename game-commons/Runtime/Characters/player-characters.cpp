#include "game-commons/Runtime/Characters/player-characters.h"

#include "engine/data/describe.h"

namespace Talvero::Ottrel::Commons::inline Characters {

int ShardsOf(const HeroTokenRepository& tokens, const std::string& characterId) {
  const auto token = tokens.Get(characterId);
  return token ? token->Amount : 0;
}

REGISTER(PlayerCharacter)
REGISTER(HeroToken)

}  // namespace Talvero::Ottrel::Commons::inline Characters
