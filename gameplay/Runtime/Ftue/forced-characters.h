// Heroes that the tutorial wants thrown, and skills chosen for.
#pragma once

#include <string>
#include <vector>

#include "commons/talvero.h"

namespace Talvero::Ottrel::Gameplay {

struct IFtueForcedCharacterProvider {
  virtual std::vector<std::string> GetForcedCharacters() const { return {}; }  // none: all as the player likes
};

}  // namespace Talvero::Ottrel::Gameplay
