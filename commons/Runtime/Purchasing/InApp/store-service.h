// The store of the player's device, which takes real money. It answers some frames later, if at all, and sometimes
// twice.
#pragma once

#include "commons/talvero.h"
#include "engine/container.h"
#include "engine/data/describe.h"
#include "engine/event.h"

namespace Talvero::Commons::inline Purchasing::inline InApp {

BOOST_DEFINE_ENUM_CLASS(ProductKind, Consumable, NonConsumable, Subscription)  // used up; owned for good; for a time

struct StoreProduct {
  std::string Id, Title;
  std::string Price;  // in the player's money, as he reads it: "1,99 €"
  ProductKind Kind = ProductKind::Consumable;
  double Amount = 0;          // the same price as a number
  std::string Currency = {};  // of it: "EUR"
};

// What was paid for at once: one product, or a whole cart. The store hands it out at each start until the game confirms
// that the player has got all of it; if that never happens, he gets his money back.
struct StoreOrder {
  std::vector<std::string> ProductIds;
  std::string TransactionId, Receipt;
};

// DuplicateTransaction: the player owns it already.
BOOST_DEFINE_ENUM_CLASS(PurchaseFailureReason, PurchasingUnavailable, ExistingPurchasePending, ProductUnavailable,
                        SignatureInvalid, UserCancelled, PaymentDeclined, DuplicateTransaction, Unknown)
struct FailedOrder {
  std::string ProductId;
  PurchaseFailureReason Reason = PurchaseFailureReason::Unknown;
  std::string Details;  // for the log
};

struct StoreDisconnection {
  std::string Message;
  bool IsRetryable = false;
};

// What FetchPurchasesAsync fails with when the store gives a reason.
struct PurchasesFetchFailure final : std::runtime_error {
  PurchasesFetchFailure(PurchaseFailureReason reason, const std::string& message)
      : runtime_error(message), Reason(reason) {}
  const PurchaseFailureReason Reason;
};

struct IStoreService {
  // These fail with what the store says.
  virtual Task<> ConnectAsync() = 0;
  virtual Task<std::vector<StoreProduct>> FetchProductsAsync(std::vector<std::string> ids) = 0;  // it may lack some
  // What the player owns for good. From then on, orders that wait are handed out.
  virtual Task<std::vector<StoreOrder>> FetchPurchasesAsync() = 0;

  virtual void Purchase(std::string productId) = 0;     // opens the store's dialog
  virtual void Confirm(std::string transactionId) = 0;  // once or more often

  virtual Event<const StoreOrder&>& PurchasePending() = 0;
  virtual Event<const FailedOrder&>& PurchaseFailed() = 0;
  virtual Event<const StoreDisconnection&>& Disconnected() = 0;
};

}  // namespace Talvero::Commons::inline Purchasing::inline InApp
