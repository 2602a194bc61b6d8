// Brings back what the player has bought for good, after his files were lost.
#pragma once

#include "engine/container.h"
#include "engine/event.h"

namespace Talvero::Commons::inline Purchasing::inline InApp {

struct IPurchaseRestorer {
  virtual bool CanRestore() const = 0;  // when the player has to ask for it
  virtual void RestorePurchases() = 0;
  virtual Event<>& PurchasesRestored() = 0;
};

// Here the store tells of them by itself, at each start of the game.
class NullPurchaseRestorer final : public virtual Service, public IPurchaseRestorer {
 public:
  bool CanRestore() const override { return false; }
  void RestorePurchases() override {}
  Event<>& PurchasesRestored() override { return restored; }

 private:
  Event<> restored;
};

}  // namespace Talvero::Commons::inline Purchasing::inline InApp
