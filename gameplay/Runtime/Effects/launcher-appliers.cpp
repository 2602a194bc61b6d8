#include "gameplay/Runtime/Effects/launcher-appliers.h"

#include "game-commons/Runtime/Runs/run-news.h"
#include "gameplay/Runtime/Effects/effect-applier.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

template <class TEffect>
class LauncherApplier final : public EffectApplierBase<TEffect> {
 protected:
  void ApplyInternal(const TEffect& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override {
    Act(effect, {*healing, run->HealthContext, *this->parameters, ability.AbilityCastingContext.Id()});
    if constexpr (std::is_same_v<TEffect, Revive>) news->Tell(ReviveGained{});
  }

 private:
  Needs<IDarazHealing> healing;
  Needs<ActiveRun> run;
  Needs<News> news;
};

void Act(const Heal& effect, const LauncherAction& on) { on.Healing.HealRelative(on.Get(effect.Factor)); }

void Act(const Shield& effect, const LauncherAction& on) { on.Healing.AddShield(on.Get(effect.Value)); }

void Act(const Revive& effect, const LauncherAction& on) {
  on.Health.PendingRevives.push_back({.HealthRestoreFraction = effect.Factor});
}

ROOM_SERVICES(LauncherApplier<Heal>, LauncherApplier<Shield>, LauncherApplier<Revive>)

}  // namespace Talvero::Ottrel::Gameplay
