#pragma once

#include "commons/talvero.h"
#include "engine/data/assets.h"
#include "game-commons/names.h"

namespace Talvero::Ottrel::Commons {

class GameplaySettings : public Settings {
 public:
  int runEnergyCost = 0;    // to start a run
  bool useAttempts = true;  // whether rooms end after so many throws
  std::vector<DealName> purchaseReviveDealIds;
  float secondWindMultiplier = 2;
  DealName purchaseEnergyDealId;
  int reviveCountDown = 0;
  DESCRIBE(GameplaySettings, (), runEnergyCost, useAttempts, purchaseReviveDealIds, secondWindMultiplier,
           purchaseEnergyDealId, reviveCountDown)
};

// How the player may go on after losing, in one world.
struct ReviveConfiguration {
  int reviveCap = 1;  // in a run
  bool blockAdRevive = false;
  float reviveHealthPercentage = 0.5f;  // a part of 1
  int reviveShieldAmount = 0;
  DESCRIBE(ReviveConfiguration, (), reviveCap, blockAdRevive, reviveHealthPercentage, reviveShieldAmount)
};

}  // namespace Talvero::Ottrel::Commons
