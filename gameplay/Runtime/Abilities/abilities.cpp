#include "gameplay/Runtime/Abilities/abilities.h"

#include "gameplay/Runtime/Effects/effect-applier.h"
#include "gameplay/Runtime/Ftue/guide-line.h"
#include "gameplay/Runtime/Physics/captors.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

// Turns what was asked for into running abilities, every frame.
class AbilityActivationSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override;

 private:
  Needs<AbilityActivationQueue> activations;
  Needs<AbilityExecutionQueue> executions;
};

// Ends abilities before their time.
class AbilityDeactivationSystem final : public GameplaySystemBase {
 public:
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  Needs<AbilityExecutionQueue> executions;
  Needs<AbilityDeactivationQueue> deactivations;
  NeedsAll<IAbilityRecords> records;
  Needs<IEffectApplierProvider> effectAppliers;
};

// Takes every running ability one physics step further.
class AbilityExecutionSystem final : public GameplaySystemBase {
 public:
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  bool IsHeld(const AbilityExecutionContext& ability) const;
  void Advance(AbilityExecutionContext& ability, float seconds);

  Needs<AbilityExecutionQueue> executions;
  NeedsAll<IAbilityRecords> records;
  NeedsAll<ICharacterAbilityDisabler> disablers;
  Needs<IEffectApplierProvider> effectAppliers;
  Needs<IGuideLineEvaluator> guide;
};

AbilityEffectList EffectsOf(std::shared_ptr<const Ability> ability) {
  const auto* effects = &ability->abilityEffects.effects;
  return AbilityEffectList(std::move(ability), effects);
}

int AbilityExecutionContext::NextSerial() {
  static int last = 0;
  return ++last;
}

std::vector<AbilityTargetContext> AbilityTargets::GetTargets(int ability) const {
  std::vector<AbilityTargetContext> alive;
  for (const AbilityTargetContext& target : targets)
    if (target.SourceAbility == ability && target.Target && target.Target->object->IsActive()) alive.push_back(target);
  return alive;
}

void AbilityActivationSystem::Update(float deltaTime) {
  for (AbilityActivationContext& wanted : activations->Values()) {
    if (!wanted.Caster) continue;
    executions->Create(
        {.Duration = wanted.Duration,
         .Effects = wanted.Effects,
         .ActivationPosition = wanted.Position,
         .ActivationReason = wanted.ActivationReason,
         .AbilityCastingContext = {.Caster = wanted.Caster, .CasterBody = wanted.Caster->characterRigidbody}});
  }
  activations->Clear();
}

void AbilityDeactivationSystem::FixedUpdate(float fixedDeltaTime) {
  for (const AbilityDeactivationContext& wanted : deactivations->Values()) {
    AbilityExecutionContext* ability = executions->FirstOrDefault(
        [&](const AbilityExecutionContext& running) { return running.Serial == wanted.Ability; });
    if (!ability) continue;
    if (ability->HasBegun()) effectAppliers->Apply(*ability, AbilityLifecycle::End);
    for (const auto& kind : records) kind->Forget(ability->Serial);
    executions->SafeRemove(*ability);
  }
  deactivations->Clear();
}

void AbilityExecutionSystem::FixedUpdate(float fixedDeltaTime) {
  for (AbilityExecutionContext& ability : executions->Values())
    if (!IsHeld(ability)) Advance(ability, fixedDeltaTime);
  executions->RemoveAll([](const AbilityExecutionContext& ability) {
    return ability.HasBegun() && ability.RunningTime >= ability.Duration;
  });
}

bool IsAbilityDisabled(const std::vector<std::shared_ptr<ICharacterAbilityDisabler>>& disablers,
                       const Character& hero) {
  return std::ranges::any_of(disablers,
                             [&](const auto& disabler) { return disabler->IsCharacterAbilityDisabled(hero); });
}

bool AbilityExecutionSystem::IsHeld(const AbilityExecutionContext& ability) const {
  const auto hero = As<Character>(ability.AbilityCastingContext.Caster);
  return hero && std::ranges::any_of(disablers, [&](const auto& disabler) {
           return disabler->StopsRunningAbilities() && disabler->IsCharacterAbilityDisabled(*hero);
         });
}

void AbilityExecutionSystem::Advance(AbilityExecutionContext& ability, float seconds) {
  const auto hero = As<Character>(ability.AbilityCastingContext.Caster);
  if (!ability.HasBegun()) {
    effectAppliers->Apply(ability, AbilityLifecycle::Activation);
    if (hero) {
      hero->visuals->SetActivated(true);
      guide->TryRemoveActiveGuide();
    }
  }
  ability.RunningTime += seconds;
  if (ability.RunningTime < ability.Duration) return effectAppliers->Apply(ability, AbilityLifecycle::Update);
  effectAppliers->Apply(ability, AbilityLifecycle::End);
  for (const auto& kind : records) kind->Forget(ability.Serial);
  if (hero) hero->SetActivationComplete(true);
}

ROOM_SYSTEMS(AbilityActivationSystem, AbilityDeactivationSystem, AbilityExecutionSystem)
ROOM_SERVICES(AbilityTargets)
ROOM_QUEUE(AbilityDeactivationQueue, 4)
ROOM_QUEUE(AbilityExecutionQueue, 12)
ROOM_QUEUE(AbilityActivationQueue, 12)

}  // namespace Talvero::Ottrel::Gameplay
