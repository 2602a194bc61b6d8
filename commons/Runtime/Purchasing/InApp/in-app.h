// Purchases for real money. The store of the player's device takes the money, and what came of it stands here until
// someone deals with it.
#pragma once

#include "commons/talvero.h"
#include "engine/container.h"

namespace Talvero::Commons::inline Purchasing::inline InApp {

struct ProcessedIap {
  std::string ProductId;
  bool Success = false;  // paid for, and to be given to the player
};

// In the order in which the store told of them.
struct ProcessedIaps final : virtual Service {
  std::vector<ProcessedIap> list;
};

struct IInAppController {
  // Opens the store's dialog. However it ends, a purchase of this product is processed some frames later.
  virtual void StartPurchase(std::string productId, std::string entryPoint) = 0;
};

}  // namespace Talvero::Commons::inline Purchasing::inline InApp
