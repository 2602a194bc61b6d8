// Helps a player who can't pay a price.
#pragma once

#include "commons/talvero.h"
#include "engine/container.h"

namespace Talvero::Metagame::inline Deals {

struct IInsufficientFundsMitigator {
  // Offers what is missing. Done when the player has looked at it; false when nothing could be offered.
  virtual Task<bool> MitigateInsufficientFundsAsync(std::string resourceId, int amount, std::string source) = 0;
};

}  // namespace Talvero::Metagame::inline Deals
