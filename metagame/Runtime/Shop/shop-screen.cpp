/*
 * Runs the shop screen, from the request that opens it to the answer whether anything was bought.
 * ShopPopupRequester remembers one presenter per template address and either turns the open one to
 * the wanted resource or creates a new one; the caller then awaits its answer. The presenter
 * rebuilds its shelves from PackAndBundleItemProvider on opening, after a purchase and at the
 * start of a day. Buying and closing meet in two members: sold remembers a purchase until answer
 * has told it.
 */
#include "metagame/Runtime/Shop/shop-screen.h"

#include "engine/data/describe.h"
#include "engine/lists.h"
#include "engine/scene/animation.h"
#include "metagame/Runtime/Commons/Features/feature-access.h"
#include "metagame/Runtime/Commons/UI/main-menu-info.h"
#include "metagame/Runtime/Shop/checkout.h"
#include "metagame/Runtime/Shop/shop-tile.h"
#include "ui/section-tabs.h"

namespace Talvero::Metagame::inline Shop {

// A shop that opens for one thing may begin with little, and show everything once the player asks for it.
class InAppShopView : public Component {
 public:
  std::vector<std::string> curated;  // the shelves that are seen at first; none: all of them
  DESCRIBE(InAppShopView, (Component), curated)
};

// With 2 rows of 3, the fourth tile goes into the second row and a seventh gets nullptr.
SceneObject* ShopGridPanel::GetVacantContainer() const {
  for (const Ref<SceneObject>& row : rows)
    if (std::ssize(row->Children()) < maxItemsPerRow) return &*row;
  return nullptr;
}

void ShopGridPanel::Clear() {
  for (const Ref<SceneObject>& row : rows) DestroyChildren(*row);
}

// What everyone may buy comes first, then what was unlocked last.
static void SortItems(PackAndBundleItemProvider::Items& items) {
  // Level 0 gives (false, 0), 5 gives (true, -5) and 12 gives (true, -12), so the order is 0, 12,
  // 5.
  const auto rank = [](const InAppShopItem& item) {
    const int level = MinLevelOf(*item.ShopItem);
    return std::pair(level > 0, -level);
  };
  std::ranges::stable_sort(items, [&](auto& a, auto& b) { return rank(a) < rank(b); });
}

// It was given the request that opened it.
class InAppShopPresenter final : public Presenter {
 public:
  void Prepare() override {
    purses->AddRequest(*this, {resources->ballsResourceId, resources->goldResourceId, resources->gemsResourceId});
    showAll->clicked.Add(*this, [this] { ShowAllItems(); });
    Open();
    days->OnDayStarted().Add(*this, [this](DateTime) { Stock(); });  // what is sold once a day is there again
    if (!store->IsInitialized()) OpenAgainOnceStoreAnswers();
  }
  // With CloseOnConsume this is where the purchase is told, as GoOn leaves sold true then. A shop
  // closed without one answers false.
  void OnClosed() override { answer.Complete(sold); }
  std::string ReportedName() const override { return request->CustomName; }

  Task<bool> WaitForPurchaseAsync() const { return answer; }  // the next one; false when the shop is closed before
  // Scrolls to where that is sold.
  void SetFocus(std::string_view resourceId) {
    SceneObject* const shelf = ShelfOf(layouts->PackOf(resourceId));
    if (!shelf || !shelf->ActiveSelf()) return;
    tabs->LeadTo(*shelf);
    shelf->Get<Animator>()->Play("Beckon");
  }

 private:
  // Stock comes first: SetFocus passes over inactive shelves, and Stock is what activates them.
  void Open() {
    Stock();
    SetFocus(request->ResourceRequirement);
  }
  // Until then nothing is sold for real money.
  Task<> OpenAgainOnceStoreAnswers() {
    // A closed screen ends the wait too, or it would go on for a shop that is gone.
    co_await Until([this] { return !view || store->IsInitialized(); });
    if (view) Open();
  }

  void Stock() {
    for (SceneObject* shelf : shelves->content->object->Children()) {
      shelf->Get<ShopGridPanel>()->Clear();
      shelf->SetActive(false);
    }
    auto items = offers->GetAll();
    SortItems(items);
    for (const InAppShopItem& item : items) {
      // A copy, because the click handler outlives this list of items.
      const std::string id = item.ShopItem->Id;
      SceneObject* const shelf = ShelfOf(item.ShopItem->Category);
      SceneObject* const row = shelf ? shelf->Get<ShopGridPanel>()->GetVacantContainer() : nullptr;
      // Comes before the shelf is shown: an item with no shelf, no free place or no way to be sold
      // must not bring up an empty shelf.
      if (!row || !store->Sells(*item.ShopItem)) continue;
      shelf->SetActive(true);
      const auto tile = ui->CreateFromAddress<InAppShopItemPresenter>(item.ShopItem->ItemAddress.address, row, item);
      tile->view->object->name = id;
      tile->OnBuyButtonClicked.Add(*this, [this, id] { Buy(id); });
      // BundleDecayShopItemExclusionEvaluator looks for this flag, so it is set just for items
      // that got a tile.
      if (item.ShopItem->Needy) features->RecordFeatureFlag(ShopConstants::ShopItemSeenFeature, id);
    }
    // After the tiles, so gachas take the places that are left.
    PutUpGachas();
    showAll->object->SetActive(!look->curated.empty());
  }

  void PutUpGachas() {
    SceneObject* const shelf = ShelfOf("pack");
    if (!shelf || gachas.empty() || request->HideGachas) return;
    shelf->SetActive(true);
    for (const auto& gacha : gachas)
      if (SceneObject* const row = shelf->Get<ShopGridPanel>()->GetVacantContainer())
        ui->Fill(*Clone(Assets::NeedTemplate(gacha->Address), row).Get<View>());
  }

  void ShowAllItems() {
    look->curated.clear();
    Stock();
  }

  // nullptr when it isn't shown here.
  SceneObject* ShelfOf(std::string_view category) const {
    const auto& curated = look->curated;
    if (!curated.empty() && !IsIn(category, curated)) return nullptr;
    for (SceneObject* shelf : shelves->content->object->Children())
      if (shelf->Get<ShopTag>()->tag == category) return shelf;
    return nullptr;
  }

  Task<> Buy(std::string itemId) {
    // A tap while another purchase runs is dropped.
    if (checkout->IsBusy()) co_return;
    // The callback may set sold before BuyAsync returns; if the shop closes in between, OnClosed
    // still answers true.
    sold = co_await checkout->BuyAsync({itemId}, [this] { sold = true; });
    if (sold && view) co_await GoOn();
  }

  Task<> GoOn() {
    if (request->CloseOnConsume) {
      co_await Hide();
      co_return;
    }
    // Reset, or closing the shop later would tell this purchase a second time.
    sold = false;
    Stock();
    // The new source is in place before the old one completes, so a caller that asks again on
    // being woken waits for the next purchase and not for this one.
    std::exchange(answer, Source<bool>(*this)).Complete(true);
  }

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
  bool sold = false;  // a purchase that WaitForPurchaseAsync hasn't told yet
};
PRESENTER(InAppShopPresenter, "shop", ScreenPresented{"shop"})

// --- the way in

class ShopPopupRequester final : public virtual Service, public IInAppShopRequester {
 public:
  Task<bool> RequestShopAsync(ShopRequest request) override {
    if (menu->IsOnMainMenu()) request.CloseOnConsume = false;
    std::weak_ptr<InAppShopPresenter>& last = open[request.CustomShopAddress];
    std::shared_ptr<InAppShopPresenter> shop = last.lock();
    // A presenter may outlive its view, so both are checked. An open shop takes from the new
    // request just the resource to scroll to; CloseOnConsume and the rest stay as they were when
    // it opened.
    if (shop && shop->view)
      shop->SetFocus(request.ResourceRequirement);
    else
      last = shop = Open(request);
    return shop->WaitForPurchaseAsync();
  }

 private:
  std::shared_ptr<InAppShopPresenter> Open(const ShopRequest& request) const {
    if (request.CustomShopAddress.empty()) return ui->CreateOverlay<InAppShopPresenter>(request);
    return ui->CreateFromAddress<InAppShopPresenter>(request.CustomShopAddress, root->OverlayRoot, request);
  }

  Needs<UiFactory> ui;
  NeedsRef<UiRoot> root;
  Needs<IMainMenuInfoProvider> menu;
  std::map<std::string, std::weak_ptr<InAppShopPresenter>> open;  // by the address of its template
};

void SceneShopBindings::Configure(Builder& builder) {
  builder.Register<ShopPopupRequester>();
  builder.Register<Checkout>();
  builder.Register<StoreWait>();
}

REGISTER(InAppShopView)
REGISTER(ShopGridPanel)
REGISTER(ShopTag)

}  // namespace Talvero::Metagame::inline Shop
