#include "metagame/Runtime/Ads/remove-ads.h"

#include "engine/log.h"
#include "ui/ui-factory.h"
#include "ui/yes-no.h"

namespace Talvero::Metagame::inline Ads {

using namespace Talvero::Commons;

void DisableAdsPurchaseProcessor::LateTick() {
  if (processed->list.empty()) return;
  const std::string& product = config->Get()->PurchaseDisableAdsProductId;
  const auto isMeant = [&](const ProcessedIap& purchase) { return purchase.ProductId == product; };
  for (const ProcessedIap& purchase : std::vector(processed->list))
    if (isMeant(purchase)) Settle(purchase);
  std::erase_if(processed->list, isMeant);
}

void DisableAdsPurchaseProcessor::Settle(const ProcessedIap& purchase) const {
  if (purchase.Success)
    store->Settle(purchase.ProductId, purchase.StoreTransactionId);
  else if (purchase.FailureReasonCode == PurchaseFailureReason::DuplicateTransaction)
    store->RecordOwned({{.ProductIds = {purchase.ProductId}}});
  HideUnwantedBanners();
}

// It may have been bought in the shop, or come with something else.
void DisableAdsPurchaseProcessor::OnPurchaseCompleted(const ShopItemConfig&, const ConsumePurchaseContext&) {
  HideUnwantedBanners();
}

void DisableAdsPurchaseProcessor::HideUnwantedBanners() const {
  if (availability->SkipAds()) ads->HideBanners();
}

// Tells how the purchase went; the processor, which comes later in the frame, does all the rest.
class PurchaseDisableAdsButtonPresenter final : public Talvero::UI::Presenter, public ITickable {
 public:
  void Prepare() override {
    purchase->clicked.Add(*this, [this] { PurchaseDisableAds(); });
    view->object->SetActive(IsOffered());
  }

  void Tick() override {
    if (!view->object->ActiveSelf()) return;
    for (const ProcessedIap& ended : processed->list) {
      if (ended.ProductId != Product()) continue;
      waits = false;
      if (ended.Success)
        Tell("Successful!", "No more popup ads!", "Nice");
      else if (ended.FailureReasonCode != PurchaseFailureReason::DuplicateTransaction)
        Tell("Purchase failed!", std::string(ended.FailureReason()), "Ok");
      if (ended.Success) view->object->SetActive(false);
    }
  }

 private:
  const std::string& Product() const { return config->Get()->PurchaseDisableAdsProductId; }

  bool IsOffered() const {
    const bool isSold = items->FindProduct(Product());
    if (!isSold && !Product().empty())
      Log::Warning("[Purchasing] No product found for disabling ads, but product id {} was given. Check your config.",
                   Product());
    return isSold && !availability->SkipAds() && !processed->FindPaid(Product()) &&
           std::none_of(suppressors.begin(), suppressors.end(), [](auto& one) { return one->ShouldSuppressButton(); });
  }

  void PurchaseDisableAds() {
    if (std::exchange(waits, true)) return;
    if (!availability->SkipAds()) return store->StartPurchase(Product(), "disable_ads_button");
    Tell("Already bought", "Ads are already disabled!", "Nice!");
    view->object->SetActive(false);
  }
  void Tell(std::string title, std::string text, std::string yes) const {
    ui->CreateOverlay<Talvero::UI::YesNoPresenter>(
        Talvero::UI::YesNoContext{.Title = std::move(title), .Text = std::move(text), .YesText = std::move(yes)});
  }

  Talvero::UI::Element<Button> purchase;
  Needs<AdConfigProvider> config;
  Needs<IAdsAvailabilityProvider> availability;
  Needs<ShopItemCollection> items;
  Needs<InAppController> store;
  Needs<ProcessedIaps> processed;
  NeedsAll<ISuppressDisableAds> suppressors;
  Needs<Talvero::UI::UiFactory> ui;
  bool waits = false;  // for the store's answer
};
PRESENTER(PurchaseDisableAdsButtonPresenter, "remove-ads-button")

}  // namespace Talvero::Metagame::inline Ads
