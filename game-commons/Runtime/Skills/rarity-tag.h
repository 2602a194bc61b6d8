// How cards show their rarity: by parts that are seen for one rarity alone. The template "rarity-frame" is made of
// them.
#pragma once

#include "engine/scene/scene.h"
#include "game-commons/Runtime/Skills/skill-pool.h"

namespace Talvero::Ottrel::Commons::inline Skills {

class RarityTag : public Component {
 public:
  Commons::Rarity rarity = Commons::Rarity::Common;
  bool flipped = false;  // seen for all others instead
  DESCRIBE(RarityTag, (Component), rarity, flipped)
};

void SetRarity(SceneObject& card, Rarity rarity);

}  // namespace Talvero::Ottrel::Commons::inline Skills
