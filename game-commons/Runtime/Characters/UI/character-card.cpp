#include "game-commons/Runtime/Characters/UI/character-card.h"

#include "engine/data/describe.h"
#include "game-commons/Runtime/Skills/rarity-tag.h"

namespace Talvero::Ottrel::Commons::inline Characters {

// The hero's colour fills the background softly, and glows stronger right around the figure.
void ShowLook(SceneObject& card, const CharacterConfiguration& hero) {
  SetRarity(card, hero.rarity);
  const Ref<CharacterCardLook> look = card.GetInChildren<CharacterCardLook>(Inactive::Include);
  look->background->sprite = hero.cardBackgroundSprite;
  look->background->color = hero.cardOutlineColor.WithAlpha(0.3f);
  look->light->color = hero.cardOutlineColor.WithAlpha(0.75f);
}

REGISTER(CharacterCardLook)

}  // namespace Talvero::Ottrel::Commons::inline Characters
