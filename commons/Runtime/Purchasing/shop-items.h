// What the shop sells. content/shop/ShopItemCollection.json lists it, in the order in which the shop shows it.
#pragma once

#include "commons/Runtime/Purchasing/Costs/costs.h"
#include "commons/Runtime/Rewards/rewards.h"

namespace Talvero::Commons::inline Purchasing {

// The shelves on which things lie. Offers and specials lie on none: screens of their own sell them. Specials are also
// given there, such as an event's entry that costs real money.
namespace ShopConstants {
constexpr std::string_view Bundles = "bundle", Specials = "special", Offer = "offer", GemPack = "gempack",
                           BallPack = "ballpack", GoldPack = "goldpack", Privilege = "privilege";
constexpr std::string_view ShopItemSeenFeature = "NeedyShopItems";  // notes which needy things the player has seen
}  // namespace ShopConstants

// Where the player was when he bought something, for analytics.
namespace ShopEntryPoints {
constexpr const char *MainMenu = "main_menu", *RefillEnergy = "refill_energy";
}
namespace PurchaseSource {
constexpr const char *Store = "store", *GameplayLoss = "gameplay_loss";
}

// Whom a thing is offered to.
class PurchaseRestriction : public Object {
 public:
  DESCRIBE(PurchaseRestriction, ())
};
class LevelPurchaseRestriction : public PurchaseRestriction {
 public:
  int MinLevel = 0;
  DESCRIBE(LevelPurchaseRestriction, (PurchaseRestriction), MinLevel)
};

struct ShopItemConfig {
  std::string Id;  // also the place under which its purchases are counted
  AssetReference<Sprite> IconAddressLarge, IconAddressSmall;
  std::string BannerText, Tag;
  std::string Category;                     // one of ShopConstants
  AssetReference<SceneObject> ItemAddress;  // the template that shows it in the shop
  std::string DisplayName;
  CostPtr Cost;
  std::vector<ResourceReward> ResourceRewards;
  std::vector<TimedReward> TimedRewards;
  std::vector<CostLimitMultiplierReward> CostLimitMultipliers;
  std::vector<GachaReward> GachaRewards;
  std::vector<std::shared_ptr<PurchaseRestriction>> Restrictions;
  bool Needy = false;  // the shop's button asks to be pressed until the player has seen it

  const RealMoneyCost* StorePrice() const { return dynamic_cast<const RealMoneyCost*>(Cost.get()); }  // if it has one
  bool UsesRealMoney() const { return StorePrice(); }
  DESCRIBE(ShopItemConfig, (), Id, IconAddressLarge, IconAddressSmall, BannerText, Tag, Category, ItemAddress,
           DisplayName, Cost, ResourceRewards, TimedRewards, CostLimitMultipliers, GachaRewards, Restrictions, Needy)
};

class ShopItemCollection : public Object {  // a document
 public:
  std::vector<ShopItemConfig> Items;
  const ShopItemConfig& Get(std::string_view itemId) const;             // fails when there is none
  const ShopItemConfig* FindProduct(std::string_view productId) const;  // what the device's store sells by this id
  DESCRIBE(ShopItemCollection, (), Items)
};

}  // namespace Talvero::Commons::inline Purchasing
