// Purchases for real money, which the store of the player's device sells:
//
//   1. StartPurchase opens the store's dialog, and gives back what came of it.
//   2. The caller gives the player the goods and calls Settle, both in the same frame. Only now the purchase counts
//      against its limits. All of that is stored as one, and then the store hears of it. A game that is killed earlier
//      finds the purchase again at its next start.
//
// What was paid for and not given yet stands in ProcessedIaps. What a shop sold in an earlier session is given by
// UnclaimedPurchases. Specials, such as an event's entry, need no second payment where they are sold.
//
// An order for several products is dealt with product by product, and confirmed after the last one. While the shop
// doesn't know one of them, the store keeps the order, and tells of it again at each start.
#pragma once

#include <set>

#include "commons/Runtime/CrashReports/crash-report-keys.h"
#include "commons/Runtime/News/news.h"
#include "commons/Runtime/Purchasing/InApp/store-service.h"
#include "commons/Runtime/Purchasing/purchase-history.h"
#include "commons/Runtime/Purchasing/shop-items.h"

namespace Talvero::Commons::inline Purchasing::inline InApp {

struct ProcessedIap {
  std::string ProductId;
  bool Success = false;                                                      // paid for, and to be given to the player
  std::string StoreTransactionId, InternalTransactionId, Receipt;            // when it was
  PurchaseFailureReason FailureReasonCode = PurchaseFailureReason::Unknown;  // when it wasn't
  std::string_view FailureTitle() const, FailureReason() const;              // for the player
};

// All that was paid for and not settled yet, in the order in which the store told of it.
struct ProcessedIaps final : virtual Service {
  const ProcessedIap* FindPaid(std::string_view productId) const;  // nullptr when there is none
  const ProcessedIap* FindPaid(std::string_view productId, std::string_view storeTransactionId) const;
  bool HasOrder(std::string_view storeTransactionId) const;  // or what is left of it
  std::vector<ProcessedIap> list;
};

// News of purchases.
struct StorePurchaseReport {
  std::string EntryPoint;  // where the player was, or "Unknown"
  bool IsFirstPurchase = false;
  float ReferencePriceUsd = 0;
  std::string Currency;  // in which the player pays: "EUR"; empty when it isn't known
  double Price = 0;
  std::string ProductId, Category;
  std::string StoreTransactionId, InternalTransactionId;  // none when it failed
};
struct InAppPurchaseSucceeded : StorePurchaseReport {
  bool IsRestore = false;  // it was bought long ago, on this device or another one
};
struct InAppPurchaseFailed : StorePurchaseReport {
  std::string FailureReason;
};

// What the store sells, and what the player gets for it.
struct InAppProduct {
  StoreProduct Product;
  const ShopItemConfig* Metadata;
};

class TransactionIdGenerator final : public virtual Service {
 public:
  std::string GetTransactionId(std::string_view key) const;  // "240305140709" and 8 digits that depend on the key

 private:
  Needs<IDateTimeProvider> clock;
};

class InAppController final : public virtual Service, public IInitializable {
 public:
  void Initialize() override;

  // Nothing until the store has answered.
  bool IsInitialized() const { return !products.empty(); }
  const std::vector<InAppProduct>& Get() const { return products; }
  const InAppProduct* Get(std::string_view productId) const;  // nullptr when the store doesn't sell it
  bool Sells(const ShopItemConfig& item) const;               // also what costs no real money

  // Done when the store has dealt with it, however long that takes. Of several calls for one product the last one
  // gets it; the others have failed.
  Task<ProcessedIap> StartPurchase(std::string productId, std::string entryPoint);

  // The player won't wait any longer for a store that is silent: what StartPurchase waits for is still processing. What
  // he has paid for is given to him in the menu, once the store has told of it.
  void StopWaiting();
  Event<bool> Waiting;  // StartPurchase waits for the store, or does so no longer

  // The player has got what this purchase was for. Calling it again changes nothing.
  void Settle(std::string_view productId, std::string_view storeTransactionId);
  // The same by the price that was paid, for what is sold outside the shop: the purchase counts against the limits of
  // that place. Nothing happens for other kinds of prices.
  void SettlePayment(const Cost& cost, std::string_view instanceId);
  // What the player owns for good though nothing here tells of it: he bought it before his files were lost.
  void RecordOwned(const std::vector<StoreOrder>& owned);

 private:
  Task<> OpenAsync();
  Task<bool> TryToOpenAsync();
  void ListProducts(const std::vector<StoreProduct>& sold);
  void OnPending(const StoreOrder& order);
  void OnFailed(const FailedOrder& order);
  void Answer(const ProcessedIap& purchase);  // completes the StartPurchase that waits for it
  void OnDisconnected(const StoreDisconnection& disconnection);

  void Queue(const StoreOrder& order, const std::string& productId);
  bool IsRecorded(std::string_view productId, std::string_view storeTransactionId) const;
  void Record(const ProcessedIap& purchase, DateTime date, float dollars);
  Task<> ConfirmAsync(std::string storeTransactionId);
  StorePurchaseReport Report(const std::string& productId) const;

  Needs<IStoreService> store;
  Needs<ShopItemCollection> items;
  Needs<CostLimitController> limits;
  Needs<ProcessedIaps> processed;
  Needs<InAppPurchaseRepository> records;
  Needs<InAppPurchaseHistoryProvider> history;
  Needs<TransactionIdGenerator> transactions;
  Needs<LocalPlayerProvider> players;
  Needs<IDateTimeProvider> clock;
  Needs<News> news;
  Needs<ICrashReportKeySetter> crashReports;
  Task<> opening;                                               // of the store
  std::vector<InAppProduct> products;                           // in the order of the shop
  std::map<std::string, std::string, std::less<>> entryPoints;  // of purchases under way, by product
  std::map<std::string, Source<ProcessedIap>> asked;            // for purchases under way, by product
  std::set<std::string> heldBack;                               // orders with something that can't be given yet
};

struct PurchasingBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Commons::inline Purchasing::inline InApp
