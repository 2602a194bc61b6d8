// How abilities run. An ability that is added to the AbilityActivationQueue begins in the next frame, and then goes
// through its phases in the physics steps, and each of its effects is carried out by the applier for its kind
// (gameplay/Runtime/Effects).
#pragma once

#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "game-commons/Runtime/Abilities/ability.h"
#include "gameplay/Runtime/Characters/character.h"
#include "gameplay/Runtime/Physics/damageable.h"

namespace Talvero::Ottrel::Gameplay {

enum class ActivationReason {
  Input,  // the throw, or a tap
  Impact,
  Skill,
  Enemy,
};

// An ability's own list, or one made for the occasion.
using AbilityEffectList = std::shared_ptr<const std::vector<AbilityEffect>>;
AbilityEffectList EffectsOf(std::shared_ptr<const Ability> ability);

struct AbilityActivationContext {
  AbilityEffectList Effects;
  float Duration = 0;  // seconds
  Ref<Gameplay::Caster> Caster;
  Vec2 Position{0};
  Gameplay::ActivationReason ActivationReason = Gameplay::ActivationReason::Input;
};
using AbilityActivationQueue = ReferenceContextCollectionBase<AbilityActivationContext>;

struct AbilityCastingContext {
  std::string OverrideId;        // when there is no caster: the skill's or the enemy's
  Ref<Gameplay::Caster> Caster;  // may be none
  Ref<Body> CasterBody;
  std::string Id() const { return Caster.TryGet() ? Caster->id : OverrideId; }
};

// An ability that runs.
struct AbilityExecutionContext {
  int Serial = NextSerial();  // of its own, whichever context it lives in: what belongs to it goes by this
  float RunningTime = 0, Duration = 0;
  AbilityEffectList Effects;
  Vec2 ActivationPosition{0};
  Gameplay::ActivationReason ActivationReason = Gameplay::ActivationReason::Input;
  Gameplay::AbilityCastingContext AbilityCastingContext;

  bool HasBegun() const { return RunningTime > 0; }
  static int NextSerial();
};
using AbilityExecutionQueue = ReferenceContextCollectionBase<AbilityExecutionContext>;

struct AbilityDeactivationContext {
  int Ability = 0;  // serial
};
using AbilityDeactivationQueue = ReferenceContextCollectionBase<AbilityDeactivationContext>;

// Records of running abilities. They go when their ability ends.
struct IAbilityRecords {
  virtual void Forget(int ability) = 0;  // serial
};

// Whom an ability has picked.
struct AbilityTargetContext {
  int SourceAbility = 0;  // serial
  Ref<Damageable> Target;
  Ref<Body> TargetBody;
};
class AbilityTargets final : public virtual Service, public IAbilityRecords {
 public:
  void Add(AbilityTargetContext target) { targets.push_back(std::move(target)); }
  void Forget(int ability) override {
    std::erase_if(targets, [=](const AbilityTargetContext& target) { return target.SourceAbility == ability; });
  }
  std::vector<AbilityTargetContext> GetTargets(int ability) const;  // that are still there

 private:
  std::vector<AbilityTargetContext> targets;
};

// Something that holds heroes keeps them from using their abilities.
struct ICharacterAbilityDisabler {
  virtual bool IsCharacterAbilityDisabled(const Character& character) const = 0;
  virtual bool StopsRunningAbilities() const { return false; }  // also those that have begun
};
bool IsAbilityDisabled(const std::vector<std::shared_ptr<ICharacterAbilityDisabler>>& disablers, const Character& hero);

// The running abilities of a hero that have an effect of a kind.
template <class TEffect>
std::vector<int> ActiveEffects(AbilityExecutionQueue& executions, const Character& target) {
  std::vector<int> found;
  for (AbilityExecutionContext& ability : executions.Values()) {
    if (ability.AbilityCastingContext.Caster.TryGet() != &target) continue;
    for (const AbilityEffect& entry : *ability.Effects)
      if (dynamic_cast<const TEffect*>(entry.effect.get())) {
        found.push_back(ability.Serial);
        break;
      }
  }
  return found;
}

}  // namespace Talvero::Ottrel::Gameplay
