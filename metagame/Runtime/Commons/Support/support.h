// How players reach those who make the game, and each other.
#pragma once

#include "commons/Runtime/Engine/local-id.h"
#include "commons/Runtime/Rewards/rewards.h"
#include "commons/Runtime/Utilities/clocks.h"
#include "engine/data/assets.h"

namespace Talvero::Metagame::Commons {

// Opens a web page, a letter ("mailto:") or a page that comes with the game ("pages/terms-of-service.html").
void OpenAddress(const std::string& address);

class SocialSettings : public Settings {
 public:
  std::string supportAddress;       // for letters; without one the settings have no button for help
  std::string socialPageUrl;        // a page about the game; without one there is no button
  ResourceReward firstClickReward;  // for the first visit
  DESCRIBE(SocialSettings, (), supportAddress, socialPageUrl, firstClickReward)
};

class BasicEmailSupportManager final : public virtual Service {
 public:
  bool HasAddress() const { return !settings->supportAddress.empty(); }
  void OpenSupport() const { OpenAddress(Letter()); }  // a letter that tells whose game it is about
  std::string Letter() const;                          // as a link

 private:
  Needs<SocialSettings> settings;
  Needs<IDateTimeProvider> clock;
  Needs<ILocalIdProvider> ids;
};

}  // namespace Talvero::Metagame::Commons
