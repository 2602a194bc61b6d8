/*
 * Answers questions about recorded purchases by going through the repository's records anew on
 * each call, with nothing cached. Questions about the local player start from GetPlayerPurchases,
 * which GetPurchases narrows to one product and Latest reduces to a single record. The totals in
 * IAPInfoProvider skip that filter and read the records of all players.
 */
#include "commons/Runtime/Purchasing/purchase-history.h"

#include "engine/log.h"

namespace Talvero::Commons::inline Purchasing {

using Record = InAppPurchaseHistoryProvider::Record;

// Of several with the same date the first one.
static Record Latest(const std::vector<Record>& purchases) {
  const auto isEarlier = [](const Record& a, const Record& b) { return a->PurchaseDate < b->PurchaseDate; };
  const auto latest = std::ranges::max_element(purchases, isEarlier);
  // An empty list has no largest element, so the iterator must be compared with end before it is
  // dereferenced.
  return latest == purchases.end() ? nullptr : *latest;
}

std::vector<Record> InAppPurchaseHistoryProvider::GetPlayerPurchases() const {
  std::vector<Record> purchases;
  // The local player's id is asked for during the scan, so the answer follows a change of player.
  for (const auto& record : records->GetAll())
    if (record->PlayerId == players->LocalPlayerId()) purchases.push_back(record);
  return purchases;
}

std::vector<Record> InAppPurchaseHistoryProvider::GetPurchases(std::string_view productId) const {
  std::vector<Record> purchases = GetPlayerPurchases();
  // This removes entries from the local list alone; the repository keeps its records. The order of
  // GetAll stays as it was, since nothing is sorted here.
  std::erase_if(purchases, [&](const Record& purchase) { return purchase->ProductId != productId; });
  return purchases;
}

Record InAppPurchaseHistoryProvider::GetLatestPurchase() const { return Latest(GetPlayerPurchases()); }

Record InAppPurchaseHistoryProvider::GetLatestPurchase(std::string_view productId) const {
  return Latest(GetPurchases(productId));
}

bool InAppPurchaseHistoryProvider::HasPlayerPurchased(std::string_view productId) const {
  if (!productId.empty()) return !GetPurchases(productId).empty();
  Log::Warning("Checking for purchase of empty product id. Check your config for a mistake.");
  return false;
}

DateTime IAPInfoProvider::FirstPurchaseDate() const {
  // The largest date stands for "none found yet". Records without a date are skipped, so unset, 5
  // March and 2 March give 2 March, and a history with only undated records ends like an empty
  // one.
  DateTime first = DateTime::max();
  for (const auto& purchase : records->GetAll())
    if (purchase->PurchaseDate != DateTime()) first = std::min(first, purchase->PurchaseDate);
  return first == DateTime::max() ? FromUnixSeconds(0) : first;
}

double IAPInfoProvider::MoneySpent() const {
  float sum = 0;
  // Undated purchases count here too, unlike in FirstPurchaseDate.
  for (const auto& purchase : records->GetAll()) sum += purchase->DollarAmount;
  return sum;
}

REGISTER(InAppPurchase)

}  // namespace Talvero::Commons::inline Purchasing
