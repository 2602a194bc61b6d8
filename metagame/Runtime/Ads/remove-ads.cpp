#include "metagame/Runtime/Ads/remove-ads.h"

#include "engine/log.h"
#include "ui/ui-factory.h"
#include "ui/yes-no.h"

namespace Talvero::Metagame::inline Ads {

void DisableAdsPurchaseProcessor::LateTick() {
  if (processed->list.empty()) return;
  const std::string& product = config->Get()->PurchaseDisableAdsProductId;
  while (const ProcessedIap* purchase = processed->FindPaid(product)) {
    store->Settle(product, std::string(purchase->StoreTransactionId));
    HideUnwantedBanners();
  }
}

void DisableAdsPurchaseProcessor::RecordOwned() const {
  store->RecordOwned({{.ProductIds = {config->Get()->PurchaseDisableAdsProductId}}});
  HideUnwantedBanners();
}

// It may have been bought in the shop, or come with something else.
void DisableAdsPurchaseProcessor::OnPurchaseCompleted(const ShopItemConfig&, const ConsumePurchaseContext&) {
  HideUnwantedBanners();
}

void DisableAdsPurchaseProcessor::HideUnwantedBanners() const {
  if (availability->SkipAds()) ads->HideBanners();
}

class PurchaseDisableAdsButtonPresenter final : public Presenter {
 public:
  void Prepare() override {
    purchase->clicked.Add(*this, [this] {
      if (purchasing.IsDone()) purchasing = PurchaseDisableAds();
    });
    view->object->SetActive(IsOffered());
  }

 private:
  const std::string& Product() const { return config->Get()->PurchaseDisableAdsProductId; }

  bool IsOffered() const {
    const bool isSold = items->FindProduct(Product());
    if (!isSold && !Product().empty())
      Log::Warning("[Purchasing] No product found for disabling ads, but product id {} was given. Check your config.",
                   Product());
    return isSold && !availability->SkipAds() && !processed->FindPaid(Product()) &&
           std::ranges::none_of(suppressors, [](auto& one) { return one->ShouldSuppressButton(); });
  }

  // The processor does all the rest with what was paid for.
  Task<> PurchaseDisableAds() {
    if (availability->SkipAds()) co_return End("Already bought", "Ads are already disabled!", "Nice!");
    const ProcessedIap ended = co_await store->StartPurchase(Product(), "disable_ads_button");
    if (ended.FailureReasonCode == PurchaseFailureReason::DuplicateTransaction) co_return processor->RecordOwned();
    if (!view) co_return;
    if (ended.Success) co_return End("Successful!", "No more popup ads!", "Nice");
    Tell(std::string(ended.FailureTitle()), std::string(ended.FailureReason()), "Ok");
  }
  void End(std::string title, std::string text, std::string yes) const {
    Tell(std::move(title), std::move(text), std::move(yes));
    view->object->SetActive(false);
  }
  void Tell(std::string title, std::string text, std::string yes) const {
    ui->CreateOverlay<YesNoPresenter>(
        YesNoContext{.Title = std::move(title), .Text = std::move(text), .YesText = std::move(yes)});
  }

  Element<Button> purchase;
  Needs<AdConfigProvider> config;
  Needs<IAdsAvailabilityProvider> availability;
  Needs<ShopItemCollection> items;
  Needs<InAppController> store;
  Needs<ProcessedIaps> processed;
  NeedsAll<ISuppressDisableAds> suppressors;
  Needs<UiFactory> ui;
  Needs<DisableAdsPurchaseProcessor> processor;
  Task<> purchasing;
};
PRESENTER(PurchaseDisableAdsButtonPresenter, "remove-ads-button")

}  // namespace Talvero::Metagame::inline Ads
