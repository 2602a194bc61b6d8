// How strong the player is for this room, and how lucky.
#pragma once

#include "game-commons/Runtime/Power/power-scale-configuration.h"
#include "game-commons/Runtime/Runs/active-run.h"
#include "game-commons/Runtime/Stats/stat-provider.h"
#include "game-commons/Runtime/Worlds/world-configuration.h"

namespace Talvero::Ottrel::Gameplay {

struct IPowerScaleProvider {
  virtual float Get() const = 0;  // 1: as strong as the world recommends
};
class PowerScaleProvider final : public virtual Service, public IPowerScaleProvider {
 public:
  float Get() const override;

 private:
  Needs<PowerScaleConfiguration> configuration;
  Needs<IStatProvider> stats;
  Needs<WorldConfiguration> world;
  Needs<ActiveRun> run;
};

struct ILuckEvaluator {
  // Whether a roll passes; `lucky` when it wouldn't have without luck.
  virtual bool LuckCheck(float skillValue, float skillTarget, bool& lucky) const = 0;
};

}  // namespace Talvero::Ottrel::Gameplay
