// The resources that code knows, by their ids.
#pragma once

#include "commons/names.h"
#include "commons/talvero.h"
#include "engine/data/assets.h"

namespace Talvero::Metagame::Commons::inline Resources {

class ResourceSettings : public Settings {
 public:
  ResourceName goldResourceId, noAdsResourceId, streakEventProgress, energyResourceId, gemsResourceId, ballsResourceId,
      talentKeys, heroKeys, alleyPassId;
  DESCRIBE(ResourceSettings, (), goldResourceId, noAdsResourceId, streakEventProgress, energyResourceId, gemsResourceId,
           ballsResourceId, talentKeys, heroKeys, alleyPassId)
};

}  // namespace Talvero::Metagame::Commons::inline Resources
