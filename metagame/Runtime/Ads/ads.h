// Short films that the player watches for a reward. Each place in the game that offers one has a name, such as
// "revive".
#pragma once

#include "commons/talvero.h"
#include "engine/container.h"

namespace Talvero::Metagame::inline Ads {

struct IAds {
  virtual bool IsRewardedAdReady(std::string_view placementId) const = 0;
  virtual Task<bool> ShowRewardedAd(std::string placementId) = 0;  // whether the player gets his reward
};

// Whoever has paid for a game without adverts gets the rewards at once.
struct IAdsAvailabilityProvider {
  virtual bool SkipAds() const = 0;
};

struct AdBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Metagame::inline Ads
