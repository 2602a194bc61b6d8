// What abilities and skills do for the launcher: heal it, shield it, give it another life.
#include "game-commons/Runtime/Effects/room-effects.h"
#include "game-commons/Runtime/Runs/run-news.h"
#include "gameplay/Runtime/Effects/effect-applier.h"
#include "gameplay/Runtime/Health/daraz-healing.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

// Heals by a share rather than by a fixed amount: the factor is looked up under the casting id and
// goes to HealRelative.
class HealEffectApplier final : public EffectApplierBase<Heal> {
 protected:
  void ApplyInternal(const Heal& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override {
    healing->HealRelative(parameters->Get(ability.AbilityCastingContext.Id(), effect.Factor));
  }

 private:
  Needs<IDarazHealing> healing;
};

class ShieldEffectApplier final : public EffectApplierBase<Shield> {
 protected:
  void ApplyInternal(const Shield& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override {
    // Phase is not looked at here or in the two other appliers, so each call that the base class
    // passes on gives its shield, healing or revive again.
    healing->AddShield(parameters->Get(ability.AbilityCastingContext.Id(), effect.Value));
  }

 private:
  Needs<IDarazHealing> healing;
};

class ReviveEffectApplier final : public EffectApplierBase<Revive> {
 protected:
  void ApplyInternal(const Revive& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override {
    // Nothing is restored yet. The revive joins a list on the run, so several can wait side by
    // side, each with its own fraction.
    run->HealthContext.PendingRevives.push_back({.HealthRestoreFraction = effect.Factor});
    // Told after the push, so whoever hears it finds the revive already in the list.
    news->Tell(ReviveGained{});
  }

 private:
  Needs<ActiveRun> run;
  Needs<News> news;
};

ROOM_SERVICES(HealEffectApplier, ShieldEffectApplier, ReviveEffectApplier)

}  // namespace Talvero::Ottrel::Gameplay
