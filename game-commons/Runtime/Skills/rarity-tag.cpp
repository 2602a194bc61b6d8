#include "game-commons/Runtime/Skills/rarity-tag.h"

#include "engine/data/describe.h"

namespace Talvero::Ottrel::Commons::inline Skills {

void SetRarity(SceneObject& card, Rarity rarity) {
  for (const Ref<RarityTag>& tag : card.GetAllInChildren<RarityTag>(Inactive::Include))
    tag->object->SetActive((tag->rarity == rarity) != tag->flipped);
}

REGISTER(RarityTag)

}  // namespace Talvero::Ottrel::Commons::inline Skills
