#include "game-commons/Runtime/Characters/character-configuration.h"

namespace Talvero::Ottrel::Commons::inline Characters {

const CharacterConfiguration* CharacterCollection::TryGetCharacter(std::string_view id) const {
  for (const auto& character : characters)
    if (character->id == id) return character.get();
  return nullptr;
}

void CharacterCollection::OnLoaded() {
  for (const auto& character : characters)
    if (TryGetCharacter(character->id) != character.get())
      throw std::runtime_error("Two heroes have the id " + character->id);
}

REGISTER(CharacterConfiguration)
REGISTER(CharacterCollection)

}  // namespace Talvero::Ottrel::Commons::inline Characters
