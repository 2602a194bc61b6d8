#include "game-commons/Runtime/Characters/hero-gacha.h"

namespace Talvero::Ottrel::Commons::inline Characters {

bool HeroGachaController::CanGain(const CharacterConfiguration& hero) const {
  return ShardsOf(*tokens, hero.id) < defaults->upgradeCosts.at(hero.rarity).back();
}

bool HeroGachaController::ValidatePriority(std::string_view id) const {
  const CharacterConfiguration* hero = catalogue->TryGetCharacter(id);
  return hero && CanGain(*hero);
}

void HeroGachaController::AddOptions(int pullsBefore) {
  for (const auto& hero : catalogue->characters)
    if (hero->pullBias.pulls <= pullsBefore && CanGain(*hero)) AddOption(hero->rarity, {.Id = hero->id});
}

}  // namespace Talvero::Ottrel::Commons::inline Characters
