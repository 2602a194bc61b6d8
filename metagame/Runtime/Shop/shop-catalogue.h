// What the shop offers this player now: everything in the catalogue that he may buy.
#pragma once

#include "commons/Runtime/Purchasing/InApp/in-app-settings.h"
#include "commons/Runtime/Purchasing/shop-items.h"
#include "metagame/Runtime/Commons/Features/feature-access.h"
#include "metagame/Runtime/Commons/Progress/meta-progress.h"
#include "metagame/Runtime/Commons/Resources/resource-settings.h"

namespace Talvero::Metagame::inline Shop {

// How the things of one category are laid out.
struct InAppShopLayout {
  std::string Category;
  int MinItems = 0, MaxItems = 0;  // of a selection that fills a number of slots
  int Size = 0;                    // slots that one of them covers
  DESCRIBE(InAppShopLayout, (), Category, MinItems, MaxItems, Size)
};
class InAppShopLayoutConfiguration : public Settings {
 public:
  std::vector<InAppShopLayout> Layouts;
  std::map<ResourceName, std::string, std::less<>> ResourcePackMapping;  // the category that sells a resource
  std::string FirstVisit;  // the lesson that shows new players the shop: until then no purse leads there
  std::map<ResourceName, float, std::less<>> CustomResourceScales;  // of icons, by their resource
  float DefaultResourceScale = 1;

  const InAppShopLayout* Find(std::string_view category) const;
  std::string_view PackOf(std::string_view resourceId) const;  // empty: no category sells it
  float ScaleOf(std::string_view resourceId) const;
  DESCRIBE(InAppShopLayoutConfiguration, (), Layouts, ResourcePackMapping, FirstVisit, CustomResourceScales,
           DefaultResourceScale)
};

struct InAppShopItem {
  const ShopItemConfig* ShopItem;
  int CoveredSlots;
};

// Keeps things from being offered.
struct IShopItemExclusionEvaluator {
  virtual bool Excluded(const ShopItemConfig& item) const = 0;
};

// What can't be bought any more. Things that come back with the next day or week stay.
class PurchaseLimitShopItemExclusionEvaluator final : public virtual Service, public IShopItemExclusionEvaluator {
 public:
  bool Excluded(const ShopItemConfig& item) const override;

 private:
  Needs<CostLimitController> limits;
};

// What is for players who have come further.
class LevelProgressShopItemExclusionEvaluator final : public virtual Service, public IShopItemExclusionEvaluator {
 public:
  bool Excluded(const ShopItemConfig& item) const override;

 private:
  Needs<IMetaProgressProvider> progress;
};

// Bundles that the player has seen for as long as the makers offer them.
class BundleDecayShopItemExclusionEvaluator final : public virtual Service, public IShopItemExclusionEvaluator {
 public:
  bool Excluded(const ShopItemConfig& item) const override;

 private:
  Needs<InAppSettingsProvider> settings;
  Needs<FeatureAccessTracker> features;
  Needs<IDateTimeProvider> clock;
};

class PackAndBundleItemProvider final : public virtual Service {
 public:
  using Items = std::vector<InAppShopItem>;
  Items GetAll() const;  // in the order of the catalogue, but for what is sold elsewhere
  // The cheapest first, and what costs real money after everything else.
  Items OfCategory(std::string_view category) const;

  // A few of each pack, the cheapest first, as many as so many slots hold.
  Items Get(int slotsToFill) const;
  // Those that bring at least so much, then bundles that do.
  Items GetWithGoldRequirement(int slotsToFill, int goldRequirement) const;
  Items GetWithGemRequirement(int slotsToFill, int gemRequirement) const;

  bool IsOffered(const ShopItemConfig& item) const;

 private:
  Items Select(std::string_view category, int slots, std::string_view resourceId, int requirement) const;
  Items SelectWithBundles(std::string_view pack, int slots, std::string_view resourceId, int requirement) const;
  int SizeOf(std::string_view category) const;

  Needs<InAppShopLayoutConfiguration> layouts;
  Needs<ResourceSettings> resources;
  Needs<ShopItemCollection> catalogue;
  NeedsAll<IShopItemExclusionEvaluator> exclusions;
};

// A place of its own for each day: what is counted there begins anew with the next one.
class InAppDailyCostInstanceProvider final : public virtual Service {
 public:
  std::string Today() const { return std::to_string(days->DaysSince(settings->OriginDateUtc)); }

 private:
  Needs<DailyTimerService> days;
  Needs<TimeSettings> settings;
};

// Level restrictions of a thing; the highest is what a player needs. 0: there are none.
int MinLevelOf(const ShopItemConfig& item);

// For the whole game.
struct RootShopBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Metagame::inline Shop
