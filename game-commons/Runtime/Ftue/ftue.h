// First steps in the game: what a room brings for players who see it for the first time.
#pragma once

#include "commons/talvero.h"
#include "engine/container.h"
#include "engine/types.h"

namespace Talvero::Ottrel::Commons::inline Ftue {

struct RoomFtueConfiguration {
  std::vector<std::string> ForcedCharacterIds;
  std::string popupIgnoreFlag;
  DESCRIBE(RoomFtueConfiguration, (), ForcedCharacterIds, popupIgnoreFlag)
};

// The step that the player has reached; stored among the preferences.
struct IFtueStepProvider {
  virtual void Reset(int step = 1) = 0;
};
class FtueStepProvider final : public virtual Service, public IFtueStepProvider {
 public:
  void Reset(int step) override;
};

}  // namespace Talvero::Ottrel::Commons::inline Ftue
