#include "gameplay/Runtime/Effects/launcher-appliers.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

void Act(const Heal& effect, const LauncherAction& on) { on.Healing.HealRelative(on.Get(effect.Factor)); }

void Act(const Shield& effect, const LauncherAction& on) { on.Healing.AddShield(on.Get(effect.Value)); }

void Act(const Revive& effect, const LauncherAction& on) {
  on.Health.PendingRevives.push_back({.HealthRestoreFraction = effect.Factor});
}

ROOM_SERVICES(LauncherApplier<Heal>, LauncherApplier<Shield>, LauncherApplier<Revive>)

}  // namespace Talvero::Ottrel::Gameplay
