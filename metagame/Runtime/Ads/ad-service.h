// The service that brings adverts on this platform. An advert is loaded first, which may fail, and can then be shown
// once; a banner stays.
#pragma once

#include "commons/talvero.h"
#include "engine/container.h"
#include "engine/data/describe.h"
#include "engine/event.h"
#include "engine/math.h"

namespace Talvero::Metagame::inline Ads {

BOOST_DEFINE_ENUM_CLASS(PlacementType, Rewarded, Interstitial, Banner)

enum class AdEvent { Loaded, LoadFailed, Displayed, DisplayFailed, Clicked, RewardReceived, Hidden, RevenuePaid };
struct AdNotice {
  AdEvent What;
  std::string PlacementId;
  std::string Network;  // whose advert it is
  std::string Error;
  double Revenue = 0;  // US dollars
};

// News of an advert.
struct AdNews {
  AdNotice Notice;
  PlacementType Format;
};

struct IAdService {
  virtual Task<bool> InitializeAsync() = 0;  // whether the player lives where he has to be asked for his consent
  virtual void LoadAd(std::string placementId, PlacementType type) = 0;
  virtual bool IsAdReady(std::string_view placementId) const = 0;
  virtual void ShowAd(std::string placementId) = 0;
  // At the bottom of the screen, whatever the game shows. It begins hidden.
  virtual void CreateBanner(std::string placementId, Color background) = 0;
  virtual void SetBannerVisible(std::string placementId, bool visible) = 0;
  virtual void ShowDebugger() = 0;                 // tells developers which adverts it has
  virtual Event<const AdNotice&>& Notified() = 0;  // of an advert that earned a reward, that comes before Hidden
};

}  // namespace Talvero::Metagame::inline Ads
