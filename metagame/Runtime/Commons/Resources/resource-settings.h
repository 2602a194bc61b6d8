// The resources that code knows, by their ids.
#pragma once

#include "commons/talvero.h"
#include "engine/assets.h"

namespace Talvero::Metagame::Commons::inline Resources {

class ResourceSettings : public Settings {
 public:
  std::string goldResourceId, noAdsResourceId, streakEventProgress, energyResourceId, gemsResourceId, ballsResourceId,
      talentKeys, heroKeys, alleyPassId;
  DESCRIBE(ResourceSettings, (), goldResourceId, noAdsResourceId, streakEventProgress, energyResourceId,
           gemsResourceId, ballsResourceId, talentKeys, heroKeys, alleyPassId)
};

}  // namespace Talvero::Metagame::Commons::inline Resources
