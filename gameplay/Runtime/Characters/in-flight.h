// Heroes in play: from the throw until they have hit something, left the room or used up their ability.
#pragma once

#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "gameplay/Runtime/Characters/character.h"

namespace Talvero::Ottrel::Gameplay {

struct InFlightCharacterContext {
  float FireTime = 0;           // game time of the throw
  bool SkillActivated = false;  // it was told to fire its ability
  int SkillActivationCount = 0;
  Ref<Gameplay::Character> Character;
};
using InFlightCharacterQueue = ReferenceContextCollectionBase<InFlightCharacterContext>;

}  // namespace Talvero::Ottrel::Gameplay
