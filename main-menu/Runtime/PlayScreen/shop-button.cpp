// The menu's way to the shop.
#include "commons/Runtime/PlayerResources/player-resources.h"
#include "game-commons/Runtime/Characters/hero-gacha.h"
#include "game-commons/Runtime/Talents/player-talents.h"
#include "main-menu/Runtime/PlayScreen/pip-buttons.h"
#include "metagame/Runtime/Commons/Features/feature-access.h"
#include "metagame/Runtime/Shop/shop-catalogue.h"
#include "metagame/Runtime/Shop/shop-requester.h"

namespace Talvero::Ottrel::MainMenu {

// Its pip tells of keys that wait to be used, and of things that the player hasn't seen yet.
class ShopButtonPresenter final : public PipButton {
 public:
  void Prepare() override {
    button->clicked.Add(*this, [this] { Open(); });
    balances->PlayerResourceUpdated.Add(*this, [this](auto&) { RefreshPip(); });
    PipButton::Prepare();
  }
  bool IsPipActive() const override {
    const auto isNew = [this](const ShopItemConfig& item) {
      return item.Needy && offers->IsOffered(item) &&
             !features->TryGetFeatureFlag(ShopConstants::ShopItemSeenFeature, item.Id);
    };
    return (Has(resources->talentKeys) && talentPacks->CanPull()) ||
           (Has(resources->heroKeys) && heroPacks->CanPull()) || std::ranges::any_of(catalogue->Items, isNew);
  }

 private:
  bool Has(const std::string& resource) const { return balances->GetAdjustedResourceAmount(resource) > 0; }
  Task<> Open() {
    co_await shop->RequestShopAsync({.EntryPoint = ShopEntryPoints::MainMenu});
    RefreshPip();
  }

  Element<Button> button;
  Needs<IInAppShopRequester> shop;
  Needs<PackAndBundleItemProvider> offers;
  Needs<ShopItemCollection> catalogue;
  Needs<FeatureAccessTracker> features;
  Needs<ResourceSettings> resources;
  Needs<PlayerResourceHandler> balances;
  Needs<TalentGachaController> talentPacks;
  Needs<HeroGachaController> heroPacks;
};
PRESENTER(ShopButtonPresenter)

}  // namespace Talvero::Ottrel::MainMenu
