/*
 * Works out which catalogue items the player may see, in what order and how many.
 * PackAndBundleItemProvider walks the catalogue, drops an item as soon as one exclusion evaluator
 * objects, and pairs the rest with the slot size of their category. The evaluators ask limits,
 * level, seen flags and clock at each call, so a result is good for that moment. Results point
 * into the catalogue's own list and must not outlive it.
 */
#include "metagame/Runtime/Shop/shop-catalogue.h"

#include "engine/data/describe.h"
#include "engine/lists.h"

namespace Talvero::Metagame::inline Shop {

// --- the shelves

const InAppShopLayout* InAppShopLayoutConfiguration::Find(std::string_view category) const {
  return FindBy(&InAppShopLayout::Category, category, Layouts);
}

std::string_view InAppShopLayoutConfiguration::PackOf(std::string_view resourceId) const {
  const auto pack = ResourcePackMapping.find(resourceId);
  return pack == ResourcePackMapping.end() ? std::string_view() : pack->second;
}

float InAppShopLayoutConfiguration::ScaleOf(std::string_view resourceId) const {
  const auto scale = CustomResourceScales.find(resourceId);
  return scale == CustomResourceScales.end() ? DefaultResourceScale : scale->second;
}

// --- who may buy what

bool PurchaseLimitShopItemExclusionEvaluator::Excluded(const ShopItemConfig& item) const {
  // A limit of 0 means none: what is left isn't asked for, and the item stays.
  return item.Cost && item.Cost->Limits && item.Cost->Limits->TotalPurchaseLimit > 0 &&
         limits->GetRemainingPurchases(*item.Cost, item.Id) == 0;
}

int MinLevelOf(const ShopItemConfig& item) {
  int highest = 0;
  for (const auto& restriction : item.Restrictions)
    if (const auto* level = dynamic_cast<const LevelPurchaseRestriction*>(restriction.get()))
      highest = std::max(highest, level->MinLevel);
  return highest;
}

bool LevelProgressShopItemExclusionEvaluator::Excluded(const ShopItemConfig& item) const {
  return progress->Level() < MinLevelOf(item);
}

// A time of 0 or less turns the decay off, and a bundle without a seen flag stays. With 3600
// seconds and a flag made at 10:00, the bundle is gone from 11:00 on.
bool BundleDecayShopItemExclusionEvaluator::Excluded(const ShopItemConfig& item) const {
  const TimeSpan offered = std::chrono::seconds(settings->Get()->BundleDecayTimeSeconds);
  if (offered <= TimeSpan() || item.Category != ShopConstants::Bundles) return false;
  const auto* seen = features->TryGetFeatureFlag(ShopConstants::ShopItemSeenFeature, item.Id);
  return seen && clock->UtcNow() >= seen->CreatedAt + offered;
}

// --- what is offered

bool PackAndBundleItemProvider::IsOffered(const ShopItemConfig& item) const {
  return std::ranges::none_of(exclusions, [&](auto& exclusion) { return exclusion->Excluded(item); });
}

// Throws for a category without a layout, so GetAll needs one for each category it offers. Select
// looks first and returns nothing instead.
int PackAndBundleItemProvider::SizeOf(std::string_view category) const {
  if (const InAppShopLayout* layout = layouts->Find(category)) return layout->Size;
  throw std::invalid_argument(fmt::format("The shop has no layout for \"{}\"", category));
}

PackAndBundleItemProvider::Items PackAndBundleItemProvider::GetAll() const {
  Items offered;
  for (const ShopItemConfig& item : catalogue->Items)
    if (item.Category != ShopConstants::Offer && item.Category != ShopConstants::Specials && IsOffered(item))
      offered.push_back({&item, SizeOf(item.Category)});
  return offered;
}

// Dollars for some items and units of a currency for others, which can't be compared; rank sets
// real money apart before it looks at this number.
static float SortingCost(const ShopItemConfig& item) {
  if (const auto* money = item.StorePrice()) return money->ReferencePriceUsd;
  if (const auto* currency = dynamic_cast<const CurrencyCost*>(item.Cost.get())) return float(currency->Amount);
  return 0x1p31f;  // free things and adverts come last
}

PackAndBundleItemProvider::Items PackAndBundleItemProvider::OfCategory(std::string_view category) const {
  Items found;
  for (const ShopItemConfig& item : catalogue->Items)
    if (item.Category == category && IsOffered(item)) found.push_back({&item, SizeOf(category)});
  // False sorts before true, so an item for 500 coins comes before one for 0.99 dollars, though
  // its number is higher. Equal ranks keep the order of the catalogue.
  const auto rank = [](const InAppShopItem& item) {
    return std::pair(item.ShopItem->UsesRealMoney(), SortingCost(*item.ShopItem));
  };
  std::ranges::stable_sort(found, [&](auto& a, auto& b) { return rank(a) < rank(b); });
  return found;
}

PackAndBundleItemProvider::Items PackAndBundleItemProvider::Select(std::string_view category, int slots,
                                                                   std::string_view resourceId, int requirement) const {
  const InAppShopLayout* layout = layouts->Find(category);
  if (!layout) return {};
  Items chosen = OfCategory(category);
  // Adds up all rewards of the resource: 300 and 200 gold meet a requirement of 500. With a
  // requirement of 0, items that bring none of it pass as well.
  std::erase_if(chosen, [&](const InAppShopItem& item) {
    int brings = 0;
    for (const ResourceReward& reward : item.ShopItem->ResourceRewards)
      if (reward.ResourceId == resourceId) brings += reward.Amount;
    return brings < requirement;
  });
  // Size 0 would divide by zero. 7 slots at size 2 hold 3 items; MinItems raises that when slots
  // are short, and MaxItems has the last word. Slots may come in negative from SelectWithBundles,
  // so MinItems must be 0 or more.
  const int fitting = layout->Size ? slots / layout->Size : 0;
  const size_t wanted = std::min(std::max(fitting, layout->MinItems), layout->MaxItems);
  // Cuts from the expensive end, since the list is sorted. Without the check, resize would also
  // lengthen a short list with items that point to nothing.
  if (chosen.size() > wanted) chosen.resize(wanted);
  return chosen;
}

static void Append(PackAndBundleItemProvider::Items& items, const PackAndBundleItemProvider::Items& more) {
  items.insert(items.end(), more.begin(), more.end());
}

PackAndBundleItemProvider::Items PackAndBundleItemProvider::Get(int slotsToFill) const {
  Items chosen;
  // Each pack gets the full number of slots, not a share of it.
  for (const std::string_view pack : {ShopConstants::BallPack, ShopConstants::GemPack, ShopConstants::GoldPack})
    Append(chosen, Select(pack, slotsToFill, "", 0));
  return chosen;
}

PackAndBundleItemProvider::Items PackAndBundleItemProvider::SelectWithBundles(std::string_view pack, int slots,
                                                                              std::string_view resourceId,
                                                                              int requirement) const {
  Items chosen = Select(pack, slots, resourceId, requirement);
  // Of 6 slots, two packs of size 2 leave 2 for bundles. Where MinItems asked for more than fits,
  // the rest drops below 0 and the bundles fall back to their own MinItems.
  for (const InAppShopItem& item : chosen) slots -= item.CoveredSlots;
  Append(chosen, Select(ShopConstants::Bundles, slots, resourceId, requirement));
  return chosen;
}

PackAndBundleItemProvider::Items PackAndBundleItemProvider::GetWithGoldRequirement(int slotsToFill,
                                                                                   int goldRequirement) const {
  return SelectWithBundles(ShopConstants::GoldPack, slotsToFill, resources->goldResourceId, goldRequirement);
}
PackAndBundleItemProvider::Items PackAndBundleItemProvider::GetWithGemRequirement(int slotsToFill,
                                                                                  int gemRequirement) const {
  return SelectWithBundles(ShopConstants::GemPack, slotsToFill, resources->gemsResourceId, gemRequirement);
}

void RootShopBindings::Configure(Builder& builder) {
  builder.Register<PackAndBundleItemProvider>();
  builder.Register<PurchaseLimitShopItemExclusionEvaluator>();
  builder.Register<LevelProgressShopItemExclusionEvaluator>();
  builder.Register<BundleDecayShopItemExclusionEvaluator>();
  builder.Register<InAppDailyCostInstanceProvider>();
}

REGISTER(InAppShopLayout)
REGISTER(InAppShopLayoutConfiguration)

}  // namespace Talvero::Metagame::inline Shop
