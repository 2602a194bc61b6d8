// Heroes get onto the launcher, and the launcher into the room.
#pragma once

#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "gameplay/Runtime/Characters/character.h"

namespace Talvero::Ottrel::Gameplay {

struct DarazLoadingContext {
  std::string CharacterId;
};
using DarazLoadingQueue = ReferenceContextCollectionBase<DarazLoadingContext>;

struct IDarazCharacterLoader {
  virtual void LoadCharacter(Character& character, bool loadForFiring) = 0;
  virtual Ref<Character> UnloadCharacter() = 0;  // which the caller then takes care of
  virtual void Place(bool aiming) = 0;           // the loaded hero, where it belongs now
};

}  // namespace Talvero::Ottrel::Gameplay
