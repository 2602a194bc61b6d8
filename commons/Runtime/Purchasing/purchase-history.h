// Every purchase for real money that the player has got something for. Records are only ever added.
#pragma once

#include "commons/Runtime/Json/json-file-repository.h"
#include "commons/Runtime/Players/player.h"

namespace Talvero::Commons::inline Purchasing {

class InAppPurchase : public GuidEntityBase {
 public:
  std::string ProductId, PlayerId, Receipt, TransactionId;
  DateTime PurchaseDate{};  // not set: it was bought before this record began
  float DollarAmount = 0;
  DESCRIBE(InAppPurchase, (GuidEntityBase), ProductId, PlayerId, Receipt, TransactionId, PurchaseDate, DollarAmount)
};
using InAppPurchaseRepository = JsonFileRepository<Guid, InAppPurchase>;

// What the player of this device has bought.
class InAppPurchaseHistoryProvider final : public virtual Service {
 public:
  using Record = std::shared_ptr<const InAppPurchase>;
  Record GetLatestPurchase() const;  // nullptr when there is none
  Record GetLatestPurchase(std::string_view productId) const;
  std::vector<Record> GetPurchases(std::string_view productId) const;  // the oldest first
  bool HasPlayerPurchased(std::string_view productId) const;

 private:
  std::vector<Record> GetPlayerPurchases() const;

  Needs<InAppPurchaseRepository> records;
  Needs<LocalPlayerProvider> players;
};

// Of all players who used this device, for analytics.
class IAPInfoProvider final : public virtual Service {
 public:
  DateTime FirstPurchaseDate() const;  // the first day of 1970 when nothing was bought
  int64_t NumPurchases() const { return static_cast<int64_t>(records->GetAll().size()); }
  double MoneySpent() const;  // US dollars

 private:
  Needs<InAppPurchaseRepository> records;
};

}  // namespace Talvero::Commons::inline Purchasing
