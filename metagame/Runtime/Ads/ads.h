// Adverts. Each place in the game that shows one has a name, such as "revive". There are short films that the player
// watches for a reward, others that come up between two things he does, and banners at the edge of the screen.
#pragma once

#include "commons/talvero.h"
#include "engine/container.h"
#include "engine/event.h"

namespace Talvero::Metagame::inline Ads {

struct IAds {
  virtual bool HasInitialized() const = 0;  // nothing is ready before that

  virtual bool IsRewardedAdReady(std::string_view placementId) const = 0;
  virtual Task<bool> ShowRewardedAd(std::string placementId) = 0;  // whether the player gets his reward

  virtual bool IsInterstitialAdReady(std::string_view placementId) const = 0;
  virtual void ShowInterstitialAd(std::string placementId) = 0;        // if it is ready
  virtual Event<const std::string&>& OnInterstitialAdCompleted() = 0;  // with its place

  virtual void ShowBannerAd(std::string placementId) = 0;
  virtual void HideBannerAd(std::string placementId) = 0;
  virtual void HideBanners() = 0;
};

// Whether the player lives where he has to be asked for his consent. It is known once the adverts have initialized.
struct IGdprRegionRetriever {
  virtual bool IsGdprRegion() const = 0;
};

// Players who have paid for a game without adverts get the rewards without watching any.
struct IAdsAvailabilityProvider {
  virtual bool SkipAds() const = 0;
};

struct AdBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Metagame::inline Ads
