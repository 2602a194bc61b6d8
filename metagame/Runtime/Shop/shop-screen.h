// The shop: a shelf for each kind of thing, and a tile for everything that is offered.
#pragma once

#include "metagame/Runtime/Commons/Features/feature-access.h"
#include "metagame/Runtime/Shop/checkout.h"
#include "ui/section-tabs.h"

namespace Talvero::Metagame::inline Shop {

// Names what hangs here: a shelf by the category that lies on it, a mark on a tile by the things that wear it.
class ShopTag : public Component {
 public:
  std::string tag;
  DESCRIBE(ShopTag, (Component), tag)
};

// A shop that opens for one thing may begin with little, and show everything once the player asks for it.
class InAppShopView : public Component {
 public:
  std::vector<std::string> curated;  // the shelves that are seen at first; none: all of them
  DESCRIBE(InAppShopView, (Component), curated)
};

// What some scenes sell beside the catalogue: a template with a view that does everything else by itself.
struct ShopGacha {
  std::string Address;
};

// It was given the request that opened it.
class InAppShopPresenter final : public Presenter {
 public:
  void Prepare() override;
  void OnClosed() override { answer.Complete(sold); }
  std::string ReportedName() const override { return request->CustomName; }

  Task<bool> WaitForPurchaseAsync() const { return answer; }  // the next one; false when the shop is closed before
  void SetFocus(std::string_view resourceId);                 // scrolls to where that is sold

 private:
  void Open();
  Task<> OpenAgainOnceStoreAnswers();
  void Stock();
  void PutUpGachas();
  void ShowAllItems();
  SceneObject* ShelfOf(std::string_view category) const;  // nullptr: it isn't shown here
  Task<> Buy(std::string itemId);
  Task<> GoOn();

  Element<InAppShopView> look;
  Element<ScrollView> shelves{"Shelves"};
  Element<SectionTabs> tabs{"Tabs"};
  Element<Button> showAll{"ShowAll"};
  Needs<ShopRequest> request;
  Needs<PackAndBundleItemProvider> offers;
  NeedsAll<ShopGacha> gachas;
  Needs<InAppShopLayoutConfiguration> layouts;
  Needs<InAppController> store;
  Needs<Checkout> checkout;
  Needs<FeatureAccessTracker> features;
  Needs<ResourceSettings> resources;
  Needs<DynamicResourceWidgets> purses;
  Needs<DailyTimerService> days;
  Needs<UiFactory> ui;
  Source<bool> answer{*this};
  bool sold = false;  // something that nobody was told of yet
};

// What every scene registers from which players are sent to the shop.
struct SceneShopBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Metagame::inline Shop
