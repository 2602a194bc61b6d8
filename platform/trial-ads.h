// Adverts to try the game with: nobody pays for them. They come and go like real ones, and a switch on each lets the
// player see what the game does while there are none.
#pragma once

#include "engine/scene/scene.h"
#include "metagame/Runtime/Ads/ad-service.h"

namespace Talvero::Platform {

class TrialAds final : public virtual Service, public IAdService, public ITickable {
 public:
  Task<bool> InitializeAsync() override;
  void LoadAd(std::string placementId, PlacementType type) override { LoadAsync(placementId, type); }
  bool IsAdReady(std::string_view placementId) const override { return loaded.contains(placementId); }
  void ShowAd(std::string placementId) override { ShowAsync(std::move(placementId)); }
  void CreateBanner(std::string placementId, Color background) override;
  void SetBannerVisible(std::string placementId, bool visible) override;
  void ShowDebugger() override;
  Event<const AdNotice&>& Notified() override { return notified; }

  void Tick() override;
  std::string Overview() const;  // a line for each placement

 private:
  struct Banner {
    Color background;
    bool isWanted = false;
    Ref<SceneObject> onScreen{};
  };

  Task<> LoadAsync(std::string placementId, PlacementType type);
  Task<> ShowAsync(std::string placementId);

  std::map<std::string, PlacementType, std::less<>> loaded;  // by placement
  std::map<std::string, Banner> banners;                     // by placement
  std::map<std::string, std::string_view> states;            // of each placement, for developers
  double soldOutUntil = 0;                                   // in seconds since the start
  Event<const AdNotice&> notified;
};

}  // namespace Talvero::Platform
