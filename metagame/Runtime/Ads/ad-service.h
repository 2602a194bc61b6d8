// Whoever brings adverts to this platform. An advert is loaded first, which may fail, and can then be shown once.
#pragma once

#include "commons/talvero.h"
#include "engine/container.h"
#include "engine/event.h"

namespace Talvero::Metagame::inline Ads {

enum class AdEvent { Loaded, LoadFailed, Displayed, DisplayFailed, Clicked, RewardReceived, Hidden, RevenuePaid };
struct AdNotice {
  AdEvent What;
  std::string PlacementId;
  std::string Network;  // whose advert it is
  std::string Error;
  double Revenue = 0;  // US dollars
};

struct IAdService {
  virtual Task<bool> InitializeAsync() = 0;  // whether the player lives where he has to be asked for his consent
  virtual void LoadRewardedAd(std::string placementId) = 0;
  virtual bool IsRewardedAdReady(std::string_view placementId) const = 0;
  virtual void ShowRewardedAd(std::string placementId) = 0;
  virtual Event<const AdNotice&>& Notified() = 0;  // of an advert that earned a reward, that comes before Hidden
};

}  // namespace Talvero::Metagame::inline Ads
