// The store to try purchases with: everything happens as with a real one, only that nobody pays. Its dialog lets the
// player choose how a payment goes: at once, late or not at all.
#pragma once

#include "commons/Runtime/Purchasing/InApp/store-service.h"
#include "commons/Runtime/Utilities/clocks.h"
#include "engine/data/describe.h"
#include "engine/data/files.h"

namespace Talvero::Platform {

// --- what it sells

struct TrialProduct {
  std::string Id, Title;
  float Dollars = 0;
  ProductKind Kind = ProductKind::Consumable;
  bool IsForGood() const { return Kind == ProductKind::NonConsumable; }  // owned on every device
  DESCRIBE(TrialProduct, (), Id, Title, Dollars, Kind)
};
// How people pay in some countries.
struct TrialMoney {
  std::string Countries;  // "AT DE"
  std::string Currency;   // "EUR"
  std::string Format;     // "{:.2f} €"
  float PerDollar = 1;
  bool HasComma = false;  // in place of the point
  DESCRIBE(TrialMoney, (), Countries, Currency, Format, PerDollar, HasComma)
};
class TrialStoreCatalog : public Object {  // a document
 public:
  std::vector<TrialProduct> Products;
  std::vector<TrialMoney> Money;  // the first one also counts everywhere else
  const TrialProduct* Find(std::string_view productId) const;
  StoreProduct ForSale(const TrialProduct& product, std::string_view country) const;
  DESCRIBE(TrialStoreCatalog, (), Products, Money)
};

// --- what it has sold

BOOST_DEFINE_ENUM_CLASS(TrialOrderState, Paid, Confirmed, Refunded)

struct TrialOrder {
  std::string ProductId, TransactionId;
  DateTime Date{};
  TrialOrderState State = TrialOrderState::Paid;
  StoreOrder ForTheGame() const { return {{ProductId}, TransactionId, "trial receipt of " + TransactionId}; }
  DESCRIBE(TrialOrder, (), ProductId, TransactionId, Date, State)
};

// Every order there ever was. The store is no part of the game: its book is on disk before anybody hears of a change.
class TrialStoreBook {
 public:
  explicit TrialStoreBook(Files::Path file);  // without a name it is kept in memory alone
  const std::vector<TrialOrder>& Orders() const { return orders; }
  TrialOrder Add(std::string productId, DateTime now);
  void Confirm(std::string_view transactionId);  // too late once the money went back
  void RefundOlderThan(DateTime date);           // what was never confirmed
  bool Has(std::string_view productId, TrialOrderState state) const;

 private:
  void Close(TrialOrderState end, const std::function<bool(const TrialOrder&)>& isMeant);  // open orders alone
  void Save(std::vector<TrialOrder> changed);
  const Files::Path file;
  std::vector<TrialOrder> orders;
};

// --- the store

struct TrialStoreBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Platform
