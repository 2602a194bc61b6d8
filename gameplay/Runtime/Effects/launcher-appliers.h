// What abilities and skills do for the launcher: heal it, shield it, give it another life.
#pragma once

#include "game-commons/Runtime/Effects/room-effects.h"
#include "game-commons/Runtime/Runs/active-run.h"
#include "gameplay/Runtime/Health/daraz-healing.h"

namespace Talvero::Ottrel::Gameplay {

// An effect at work on the launcher.
struct LauncherAction {
  IDarazHealing& Healing;
  HealthContext& Health;
  const IParameterProvider& Parameters;
  std::string CastingId;  // the hero, or the skill

  template <class TParameter>
  auto Get(const TParameter& parameter) const {
    return Parameters.Get(CastingId, parameter);
  }
};

void Act(const Heal& effect, const LauncherAction& on);
void Act(const Shield& effect, const LauncherAction& on);
void Act(const Revive& effect, const LauncherAction& on);

}  // namespace Talvero::Ottrel::Gameplay
