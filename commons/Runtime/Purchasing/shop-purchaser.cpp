/*
 * Turns an item's price into a payment through the cost controller and reports the outcome with
 * either a transaction id or a text for the player.
 */
#include "commons/Runtime/Purchasing/shop-purchaser.h"

namespace Talvero::Commons::inline Purchasing {

Task<PurchaseResult> ShopPurchaser::Purchase(std::string shopItemId) {
  const ShopItemConfig& item = items->Get(shopItemId);
  // The item is a reference kept across this wait, so the collection must not change meanwhile.
  const CostConsumeResult payment = co_await costs->ConsumeAsync(item.Cost, shopItemId);
  PurchaseResult result{.ShopItemId = shopItemId, .Outcome = payment.Outcome};
  if (!result.Success()) {
    result.FailTitle = payment.FailTitle;
    result.FailReason = FailReason(item, payment);
  } else {
    // Only real money brings an id from the store; other prices get a generated one.
    result.TransactionId = item.UsesRealMoney() ? payment.TransactionId : transactions->GetTransactionId(shopItemId);
  }
  co_return result;
}

std::string ShopPurchaser::FailReason(const ShopItemConfig& item, const CostConsumeResult& payment) const {
  if (item.UsesRealMoney()) return std::string(payment.FailReason);
  const auto* price = dynamic_cast<const CurrencyCost*>(item.Cost.get());
  if (!price) return "Purchase Failed.";
  const Resource* resource = resources->Get(price->ResourceId);
  // The text depends on the outcome and is known only at run time, hence fmt::runtime. A resource
  // that isn't found is named by its id.
  return fmt::format(fmt::runtime(Formatted(payment.Outcome)), resource ? resource->Name : price->ResourceId);
}

}  // namespace Talvero::Commons::inline Purchasing
