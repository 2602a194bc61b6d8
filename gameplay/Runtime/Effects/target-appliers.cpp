/*
 * Lets abilities act on bodies around the place where they were activated. Marking searches a
 * circle once and stores each fitting target under the ability's serial. The other effects read
 * the targets back by that serial, so marking has to come before them. Pulling, holding, gravity
 * and speed change the bodies directly, while springs add joints that are recorded under the same
 * serial and destroyed when the ability is forgotten.
 */
#include "gameplay/Runtime/Effects/target-appliers.h"

#include "engine/data/describe.h"
#include "game-commons/Runtime/Modifiers/modifiers.h"
#include "gameplay/Runtime/Effects/effect-applier.h"
#include "gameplay/Runtime/Modifiers/modifier-cache.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

class MarkTargetsApplier final : public EffectApplierBase<MarkTargetsInRange> {
 protected:
  void ApplyInternal(const MarkTargetsInRange& effect, AbilityExecutionContext& ability,
                     AbilityLifecycle phase) override;

 private:
  Needs<AbilityTargets> targets;
  Needs<ModifierCache> modifiers;
};

// An effect at work on one marked target.
struct TargetAction {
  Body& target;
  const AbilityExecutionContext& ability;
  AbilityLifecycle phase;
  const IParameterProvider& parameters;
};

// Calls the Act overload for its effect on each marked target that still has a body. It passes on
// the phase without a check: holding and gravity tell phases apart, pulling and speed act on each
// call.
template <class TEffect>
class TargetApplier final : public EffectApplierBase<TEffect> {
 protected:
  void ApplyInternal(const TEffect& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override {
    for (const AbilityTargetContext& target : targets->GetTargets(ability.Serial))
      if (target.TargetBody) Act(effect, TargetAction{*target.TargetBody, ability, phase, *this->parameters});
  }

 private:
  Needs<AbilityTargets> targets;
};

class AttachSpringToTargetsApplier final : public EffectApplierBase<AttachSpringToTargets> {
 protected:
  void ApplyInternal(const AttachSpringToTargets& effect, AbilityExecutionContext& ability,
                     AbilityLifecycle phase) override;

 private:
  Needs<AbilityTargets> targets;
  Needs<TemporaryJoints> joints;
};

void MarkTargetsApplier::ApplyInternal(const MarkTargetsInRange& effect, AbilityExecutionContext& ability,
                                       AbilityLifecycle phase) {
  // Targets are marked once, so what comes into range later isn't affected by this ability.
  if (phase != AbilityLifecycle::Activation) return;
  const float radius = parameters->Get(ability.AbilityCastingContext.Id(), effect.Radius) *
                       modifiers->GetFloatMultiplierValue<BoostAbilityRange>();
  std::array<Ref<Collider>, 50> buffer;
  for (const Ref<Collider>& collider :
       Physics::OverlapCircle(ability.ActivationPosition, radius, {.layers = effect.affectedLayers}, buffer)) {
    const Ref<Damageable> target = collider->object->Get<Damageable>();
    const Ref<TargetSize> size = collider->object->Get<TargetSize>();
    // Anything without a TargetSize counts as 1, so a sizeCutoff below 1 leaves it out.
    if (target && (size ? size->size : 1) <= effect.sizeCutoff)
      targets->Add({.SourceAbility = ability.Serial, .Target = target, .TargetBody = target->GetBody()});
  }
}

static void Act(const PullTargets& effect, const TargetAction& on) {
  const Vec2 way = on.ability.ActivationPosition - on.target.Position();
  const float distance = glm::length(way);
  // On the very centre there is no direction to pull in, and the divisions below would be by zero.
  if (distance <= 0) return;
  const float nearness =
      effect.inverseScale ? effect.referenceDistance / distance : distance / effect.referenceDistance;
  // Squared, and never more than the full amount. With an amount of 10 and a referenceDistance of
  // 4, inverseScale gives 10 * 0.5 * 0.5 = 2.5 at distance 8 and the capped 10 at distance 2.
  // Without inverseScale it is the other way round: 2.5 at distance 2, and 10 at distance 8.
  const float amount = std::min(effect.amount * nearness * nearness, effect.amount);
  on.target.Push(way / distance * amount, effect.forceMode == ForceMode::Impulse ? Force::Impulse : Force::Continuous);
}

static void Act(const MakeTargetsKinematic& effect, const TargetAction& on) {
  // The type from before isn't remembered: a held body is dynamic after the end, whatever it was.
  if (on.phase != AbilityLifecycle::Update)
    on.target.SetType(on.phase == AbilityLifecycle::End ? BodyType::Dynamic : BodyType::Kinematic);
}

static void Act(const SetTargetsGravityScale& effect, const TargetAction& on) {
  const float scale = on.parameters.Get(on.ability.AbilityCastingContext.Id(), effect.Value);
  // Scales what the body already has instead of replacing it, so that dividing at the end can undo
  // it: 2 times 0.5 is 1, and 1 divided by 0.5 is 2 again. A scale of 0 can't be undone that way,
  // so the body then gets 1.
  if (on.phase == AbilityLifecycle::Activation) on.target.SetGravityScale(on.target.GravityScale() * scale);
  if (on.phase == AbilityLifecycle::End && effect.RevertOnEnd)
    on.target.SetGravityScale(scale == 0 ? 1 : on.target.GravityScale() / scale);
}

static void Act(const SetTargetsSpeedCurve& effect, const TargetAction& on) {
  // Overwrites the velocity on each call. Positive curve values move the target towards the
  // activation point, negative ones away from it.
  on.target.SetVelocity(Normalized(on.ability.ActivationPosition - on.target.Position()) *
                        effect.speedCurve(on.ability.RunningTime));
}

// The joint sits on the caster's object, so the caller has to make sure that there is a
// CasterBody. It is returned so that the caller can still set its limits.
FixedJoint& TemporaryJoints::Tie(const AbilityExecutionContext& ability, const Ref<Body>& other) {
  auto& joint = ability.AbilityCastingContext.CasterBody->object->Add<FixedJoint>();
  joint.connected = other;
  Create({.ExecutionContext = ability.Serial, .Joint = &joint});
  return joint;
}

void TemporaryJoints::Forget(int ability) {
  RemoveAll([=](const TemporaryJointContext& tie) {
    if (tie.ExecutionContext != ability) return false;
    // The joint may be gone before its ability ends; the record is dropped either way.
    if (tie.Joint) Destroy(*tie.Joint);
    return true;
  });
}

void AttachSpringToTargetsApplier::ApplyInternal(const AttachSpringToTargets& effect, AbilityExecutionContext& ability,
                                                 AbilityLifecycle phase) {
  // Tie uses CasterBody without asking, so this is checked first. Only activation ties, or each
  // phase would add another joint.
  if (phase != AbilityLifecycle::Activation || !ability.AbilityCastingContext.CasterBody) return;
  for (const AbilityTargetContext& target : targets->GetTargets(ability.Serial))
    joints->Tie(ability, target.TargetBody).breakForce = effect.springBreakForce.baseValue;
}

REGISTER(TargetSize)

ROOM_SERVICES(MarkTargetsApplier, AttachSpringToTargetsApplier, TargetApplier<PullTargets>,
              TargetApplier<MakeTargetsKinematic>, TargetApplier<SetTargetsGravityScale>,
              TargetApplier<SetTargetsSpeedCurve>)
ROOM_QUEUE(TemporaryJoints, 15)

}  // namespace Talvero::Ottrel::Gameplay
