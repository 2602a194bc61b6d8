// Shows what a hero can do.
#pragma once

#include "game-commons/Runtime/Characters/character-portraits.h"
#include "ui/ui-factory.h"

namespace Talvero::Ottrel::Commons::inline Characters {

class CharacterPreviews final : public virtual Service {
 public:
  Task<> ShowAsync(std::string characterId);  // done when the player has seen enough; at once for one without a preview

 private:
  Needs<CharacterCollection> characters;
  Needs<UiFactory> ui;
  NeedsRef<UiRoot> root;
  bool open = false;  // one at a time
};

}  // namespace Talvero::Ottrel::Commons::inline Characters
