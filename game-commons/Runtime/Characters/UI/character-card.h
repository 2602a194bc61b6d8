// What tells heroes' cards apart before their faces are seen.
#pragma once

#include "engine/ui/ui.h"
#include "game-commons/Runtime/Characters/character-configuration.h"

namespace Talvero::Ottrel::Commons::inline Characters {

// A hero's own pattern and light. The template "hero-ground" has both.
class CharacterCardLook : public Component {
 public:
  Ref<Image> background, light;
  DESCRIBE(CharacterCardLook, (Component), background, light)
};

void ShowLook(SceneObject& card, const CharacterConfiguration& hero);  // with the frame of his rarity

}  // namespace Talvero::Ottrel::Commons::inline Characters
