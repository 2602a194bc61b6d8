// A game without adverts can be bought: in the shop, or by the button "remove-ads-button".
#pragma once

#include "commons/Runtime/Purchasing/InApp/in-app-controller.h"
#include "metagame/Runtime/Ads/ad-config.h"
#include "metagame/Runtime/Ads/ads.h"
#include "metagame/Runtime/Purchasing/purchase-consumer.h"

namespace Talvero::Metagame::inline Ads {

// Can hide that button for a while.
struct ISuppressDisableAds {
  virtual bool ShouldSuppressButton() const = 0;
};

// Settles that purchase, also when the player has left the shop. From then on there are no adverts.
class DisableAdsPurchaseProcessor final : public virtual Service,
                                          public ILateTickable,
                                          public IPurchaseCompletedListener {
 public:
  void LateTick() override;
  void RecordOwned() const;  // the store says so, though nothing here tells of it
  void OnPurchaseCompleted(const ShopItemConfig& item, const ConsumePurchaseContext& context) override;

 private:
  void HideUnwantedBanners() const;

  Needs<AdConfigProvider> config;
  Needs<IAds> ads;
  Needs<IAdsAvailabilityProvider> availability;
  Needs<ProcessedIaps> processed;
  Needs<InAppController> store;
};

}  // namespace Talvero::Metagame::inline Ads
