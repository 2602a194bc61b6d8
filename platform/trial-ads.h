// Adverts to try the game with: nobody pays for them. They come and go like real ones, and a switch on each lets the
// player see what the game does while there are none.
#pragma once

#include "metagame/Runtime/Ads/ad-service.h"

namespace Talvero::Platform {

class TrialAds final : public virtual Service, public Metagame::IAdService {
 public:
  Task<bool> InitializeAsync() override;
  void LoadRewardedAd(std::string placementId) override { LoadAsync(std::move(placementId)); }
  bool IsRewardedAdReady(std::string_view placementId) const override;
  void ShowRewardedAd(std::string placementId) override { ShowAsync(std::move(placementId)); }
  Event<const Metagame::AdNotice&>& Notified() override { return notified; }

 private:
  Task<> LoadAsync(std::string placementId);
  Task<> ShowAsync(std::string placementId);

  std::vector<std::string> loaded;  // placements
  double soldOutUntil = 0;          // in seconds since the start
  Event<const Metagame::AdNotice&> notified;
};

}  // namespace Talvero::Platform
