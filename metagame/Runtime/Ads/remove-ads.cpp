#include "metagame/Runtime/Ads/remove-ads.h"

#include "metagame/Runtime/Ads/ads.h"
#include "ui/ui-factory.h"
#include "ui/yes-no.h"

namespace Talvero::Metagame::inline Ads {

using namespace Talvero::Commons;

void DisableAdsPurchaseProcessor::LateTick() {
  if (processed->list.empty()) return;
  const std::string& product = config->Get()->PurchaseDisableAdsProductId;
  for (const ProcessedIap& purchase : std::vector(processed->list)) {
    if (purchase.ProductId != product) continue;
    if (purchase.Success)
      store->Settle(purchase.StoreTransactionId);
    else if (purchase.FailureReasonCode == PurchaseFailureReason::DuplicateTransaction)
      store->RecordOwned({{.ProductId = product}});
  }
  std::erase_if(processed->list, [&](auto& purchase) { return purchase.ProductId == product; });
}

// Tells how the purchase went; the processor, which comes later in the frame, does all the rest.
class PurchaseDisableAdsButtonPresenter final : public Talvero::UI::Presenter, public ITickable {
 public:
  void Prepare() override {
    view->object->SetActive(store->Get(Product()) && !availability->SkipAds());
    purchase->clicked.Add(*this, [this] { PurchaseDisableAds(); });
  }

  void Tick() override {
    for (const ProcessedIap& ended : processed->list) {
      if (ended.ProductId != Product()) continue;
      if (ended.Success)
        Tell("Successful!", "No more popup ads!", "Nice");
      else if (ended.FailureReasonCode != PurchaseFailureReason::DuplicateTransaction)
        Tell("Purchase failed!", std::string(ended.FailureReason()), "Ok");
      view->object->SetActive(!ended.Success);
    }
  }

 private:
  const std::string& Product() const { return config->Get()->PurchaseDisableAdsProductId; }
  void PurchaseDisableAds() {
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
  Needs<InAppController> store;
  Needs<ProcessedIaps> processed;
  Needs<Talvero::UI::UiFactory> ui;
};
PRESENTER(PurchaseDisableAdsButtonPresenter, "remove-ads-button")

}  // namespace Talvero::Metagame::inline Ads
