// A game without adverts can be bought: in the shop, or by the button "remove-ads-button".
#pragma once

#include "commons/Runtime/Purchasing/InApp/in-app-controller.h"
#include "metagame/Runtime/Ads/ad-config.h"

namespace Talvero::Metagame::inline Ads {

// Settles that purchase, also when nobody waits for it. From then on there are no adverts.
class DisableAdsPurchaseProcessor final : public virtual Service, public ILateTickable {
 public:
  void LateTick() override;

 private:
  Needs<AdConfigProvider> config;
  Needs<Talvero::Commons::ProcessedIaps> processed;
  Needs<Talvero::Commons::InAppController> store;
};

}  // namespace Talvero::Metagame::inline Ads
