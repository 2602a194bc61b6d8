/*
 * Looks up shop items by a linear search in which the first match wins, either by the item's own
 * id or by the id of the store's product. Both results point into Items, so they hold only while
 * that list is unchanged.
 */
#include "commons/Runtime/Purchasing/shop-items.h"

#include "engine/drawing/render.h"

namespace Talvero::Commons::inline Purchasing {

const ShopItemConfig& ShopItemCollection::Get(std::string_view itemId) const {
  for (const ShopItemConfig& item : Items)
    if (item.Id == itemId) return item;
  throw std::invalid_argument(fmt::format("The shop has no \"{}\"", itemId));
}

// UsesRealMoney has to be tested first, because StorePrice is null for any other kind of price.
const ShopItemConfig* ShopItemCollection::FindProduct(std::string_view productId) const {
  for (const ShopItemConfig& item : Items)
    if (item.UsesRealMoney() && item.StorePrice()->StoreProductId == productId) return &item;
  return nullptr;
}

REGISTER(PurchaseRestriction)
REGISTER(LevelPurchaseRestriction)
REGISTER(ShopItemConfig)
REGISTER(ShopItemCollection)

}  // namespace Talvero::Commons::inline Purchasing
