// Brings back what the player has bought for good, after his files were lost.
#pragma once

#include "engine/container.h"
#include "engine/event.h"
#include "engine/task.h"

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

// What the stores of some devices offer beside IStoreService.
struct IRestorePurchaseExtension {
  virtual Task<bool> RestoreTransactionsAsync() = 0;  // whether it worked; each is told like a new purchase
};

// There the player has to ask for them.
class IosPurchaseRestorer final : public virtual Service, public IPurchaseRestorer {
 public:
  explicit IosPurchaseRestorer(std::shared_ptr<IRestorePurchaseExtension> store) : store(std::move(store)) {}
  bool CanRestore() const override { return true; }
  void RestorePurchases() override { RestoreAsync(); }
  Event<>& PurchasesRestored() override { return restored; }

 private:
  Task<> RestoreAsync() {
    if (co_await store->RestoreTransactionsAsync()) restored.Raise();
  }

  const std::shared_ptr<IRestorePurchaseExtension> store;
  Event<> restored;
};

}  // namespace Talvero::Commons::inline Purchasing::inline InApp
