// How players reach those who make the game, and each other.
#pragma once

#include "commons/Runtime/Engine/local-id.h"
#include "commons/Runtime/Rewards/rewards.h"
#include "commons/Runtime/Utilities/clocks.h"
#include "engine/data/assets.h"

namespace Talvero::Metagame::Commons {

// A page of ours, or a letter to us. As long as there is none, its address is empty, and the player is told so.
void OpenAddress(const std::string& address);

class SocialSettings : public Settings {
 public:
  std::string supportAddress;       // for letters
  std::string socialPageUrl;        // where players meet
  ResourceReward firstClickReward;  // for the first visit
  DESCRIBE(SocialSettings, (), supportAddress, socialPageUrl, firstClickReward)
};

class BasicEmailSupportManager final : public virtual Service {
 public:
  void OpenSupport() const;    // opens a letter that tells whose game it is about
  std::string Letter() const;  // as a link

 private:
  Needs<SocialSettings> settings;
  Needs<IDateTimeProvider> clock;
  Needs<ILocalIdProvider> ids;
};

}  // namespace Talvero::Metagame::Commons
