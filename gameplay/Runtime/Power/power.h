// How strong the player is for this room, and how lucky.
#pragma once

#include "game-commons/Runtime/Power/power-scale-configuration.h"
#include "game-commons/Runtime/Runs/active-run.h"
#include "game-commons/Runtime/Stats/stat-provider.h"
#include "game-commons/Runtime/Worlds/world-configuration.h"
#include "gameplay/gameplay.h"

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

// The world gets harder from room to room.
class WorldStatModifierProvider final : public virtual Service, public IStatModifierProvider {
 public:
  WorldStatModifierProvider(std::shared_ptr<WorldConfiguration> world, std::shared_ptr<ActiveRun> run,
                            std::shared_ptr<IStatDefinitionProvider> definitions);
  StatModifierList Get() const override { return modifiers; }

 private:
  StatModifierList modifiers;
};

struct ILuckEvaluator {
  // Whether a roll passes; `lucky` when it wouldn't have without luck.
  virtual bool LuckCheck(float skillValue, float skillTarget, bool& lucky) const = 0;
};
class LuckEvaluator final : public virtual Service, public ILuckEvaluator {
 public:
  bool LuckCheck(float skillValue, float skillTarget, bool& lucky) const override;

 private:
  Needs<IStatProvider> stats;
};

}  // namespace Talvero::Ottrel::Gameplay
