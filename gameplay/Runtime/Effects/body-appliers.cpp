// What abilities do to the body of their hero: dash, drop, grow heavy, swell, vanish.
#include "commons/Runtime/Feedback/feedback.h"
#include "game-commons/Runtime/Effects/body-effects.h"
#include "game-commons/Runtime/Effects/room-effects.h"
#include "game-commons/Runtime/Modifiers/modifiers.h"
#include "gameplay/Runtime/Characters/caster-collisions.h"
#include "gameplay/Runtime/Characters/caster-discards.h"
#include "gameplay/Runtime/Characters/in-flight.h"
#include "gameplay/Runtime/Effects/effect-applier.h"
#include "gameplay/Runtime/Effects/object-scaling.h"
#include "gameplay/Runtime/Modifiers/modifier-cache.h"
#include "gameplay/Runtime/Physics/gravity-scales.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

// What is growing, and how fast: parts of its first size a second.
struct CasterGrowthContext {
  Ref<Gameplay::Caster> Caster;
  Vec2 Growth{0};
};

using GrowingCasters = ReferenceContextCollectionBase<CasterGrowthContext>;

class CasterGrowthSystem final : public GameplaySystemBase {
 public:
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  Needs<GrowingCasters> growing;
};

// An effect at work on its caster. Most need no more, and are a function: Act(effect, on).
struct CasterAction {
  Caster& caster;
  Body& body;
  AbilityExecutionContext& ability;
  AbilityLifecycle phase;
  const IParameterProvider& parameters;

  template <class TParameter>
  auto Get(const TParameter& parameter) const {
    return parameters.Get(caster.id, parameter);
  }
};

template <class TEffect>
class CasterApplier final : public EffectApplierBase<TEffect> {
 protected:
  void ApplyInternal(const TEffect& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override {
    const AbilityCastingContext& casting = ability.AbilityCastingContext;
    if (casting.Caster && casting.CasterBody)
      Act(effect, CasterAction{*casting.Caster, *casting.CasterBody, ability, phase, *this->parameters});
  }
};

// Takes the hero out of play.
class RemoveCasterApplier final : public EffectApplierBase<RemoveCaster> {
 protected:
  void ApplyInternal(const RemoveCaster& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override;

 private:
  Needs<InFlightCharacterQueue> inFlight;
  Needs<CasterDiscardQueue> discards;
};

// What it overlaps counts as hit, though it flies through.
class CheckOverlapApplier final : public EffectApplierBase<CheckOverlap> {
 protected:
  void ApplyInternal(const CheckOverlap& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override;

 private:
  Needs<CasterCollisionQueue> collisions;
};

// What a body flies through as long as an ability lasts.
struct ObstacleBypassContext {
  int ExecutionContext = 0;  // the ability's serial
  Ref<Body> Rigidbody;
  LayerMask Layers;
};
using ObstacleBypassQueue = ReferenceContextCollectionBase<ObstacleBypassContext>;

class BypassObstaclesApplier final : public EffectApplierBase<BypassObstacles> {
 protected:
  void ApplyInternal(const BypassObstacles& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override;

 private:
  Needs<ObstacleBypassQueue> bypasses;
};

class SetGravityMultiplierApplier final : public EffectApplierBase<SetGravityMultiplier> {
 protected:
  void ApplyInternal(const SetGravityMultiplier& effect, AbilityExecutionContext& ability,
                     AbilityLifecycle phase) override;

 private:
  Needs<GravityScaleContexts> changed;
};

struct CasterScaleContext {
  int ExecutionContext = 0;  // the ability's serial
  Vec3 OriginalScale{1};
};

using CasterScaling = ReferenceContextCollectionBase<CasterScaleContext>;

class MultiplyScaleApplier final : public EffectApplierBase<MultiplyScale> {
 protected:
  void ApplyInternal(const MultiplyScale& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override;

 private:
  void Swell(const MultiplyScale& effect, const AbilityExecutionContext& ability, const CasterScaleContext& before);

  Needs<CasterScaling> casters;
  Needs<SceneObjectScaling> scaling;
  Needs<IFeedbackController> feedback;
  NeedsAll<ICharacterAbilityDisabler> disablers;
};

class GrowApplier final : public EffectApplierBase<Grow> {
 protected:
  void ApplyInternal(const Grow& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override;

 private:
  Needs<ModifierCache> modifiers;
  Needs<GrowingCasters> growing;
};

constexpr float NearlyNothing = 1e-5f;

// --- motion

static void Act(const ApplyForce& effect, const CasterAction& on) {
  const SceneObject& hero = *on.caster.object;
  Vec2 force = on.Get(effect.Force);
  if (!effect.WorldSpace) force = force.x * hero.Right() + force.y * hero.Up();
  on.body.Push(force, effect.ForceMode == ForceMode::Impulse ? Force::Impulse : Force::Continuous);
}

static void Act(const AddTorque& effect, const CasterAction& on) {
  on.body.Turn(on.Get(effect.Value));
  on.caster.InheritRotationFromVelocity = false;
}

static void Act(const SetSpeed& effect, const CasterAction& on) {
  if (effect.resetAngularVelocity) on.body.SetAngularVelocity(0);
  const float speed = on.Get(effect.LinearSpeed);
  if (effect.onlyIfLower && speed <= glm::length(on.body.Velocity())) return;
  on.body.SetVelocity(speed * Rotated(Vec2(1, 0), on.body.Rotation()));
}

static void Act(const SetRelativeSpeed& effect, const CasterAction& on) {
  if (std::abs(effect.speedMultiplier) > NearlyNothing)
    on.body.SetVelocity(on.body.Velocity() * effect.speedMultiplier);
}

static void Act(const SetVelocity& effect, const CasterAction& on) { on.body.SetVelocity(on.Get(effect.Velocity)); }

static void Act(const SetFacing& effect, const CasterAction& on) {
  on.caster.object->SetRight(on.Get(effect.Direction));
}

// --- how the body behaves, from the start of the ability to its end

static void Act(const FreezeRotation& effect, const CasterAction& on) {
  on.body.SetFixedRotation(on.phase != AbilityLifecycle::End);
}

static void Become(BodyType type, const CasterAction& on) {
  if (on.phase == AbilityLifecycle::Update) return;
  const bool ends = on.phase == AbilityLifecycle::End;
  on.body.SetType(ends ? BodyType::Dynamic : type);
  on.body.SetReportsAllContacts(!ends);
}
static void Act(const BecomeKinematic& effect, const CasterAction& on) { Become(BodyType::Kinematic, on); }
static void Act(const BecomeStatic& effect, const CasterAction& on) { Become(BodyType::Static, on); }

static void Act(const BecomeTrigger& effect, const CasterAction& on) {
  for (const Ref<Collider>& collider : on.body.object->GetAll<Collider>())
    collider->SetTrigger(on.phase != AbilityLifecycle::End);
}

static void Act(const MultiplyMass& effect, const CasterAction& on) {
  const float factor = on.Get(effect.Multiplier);
  if (on.phase == AbilityLifecycle::Activation) on.body.SetMass(on.body.Mass() * factor);
  if (on.phase == AbilityLifecycle::End && effect.RevertOnEnd) on.body.SetMass(on.body.Mass() / factor);
}

static void Act(const SetScale& effect, const CasterAction& on) {
  if (on.phase == AbilityLifecycle::Activation)
    on.body.object->SetLocalScale(on.body.object->LocalScale() * on.Get(effect.Multiplier));
}

// --- looks

static void Act(const ResetCharacterCollision& effect, const CasterAction& on) {
  if (auto* hero = dynamic_cast<Character*>(&on.caster)) hero->visuals->SetCollided(false);
}

static void Act(const SetAnimatorPostActivation& effect, const CasterAction& on) {
  if (auto* hero = dynamic_cast<Character*>(&on.caster)) hero->visuals->SetPostActivation(on.Get(effect.Value));
}

static void Act(const DisableCaster& effect, const CasterAction& on) { on.caster.object->SetActive(false); }

void RemoveCasterApplier::ApplyInternal(const RemoveCaster& effect, AbilityExecutionContext& ability,
                                        AbilityLifecycle phase) {
  const Ref<Caster>& caster = ability.AbilityCastingContext.Caster;
  if (!caster) return;
  inFlight->TakeOut(*caster);
  const bool atOnce = std::abs(effect.Delay.baseValue) < NearlyNothing;
  discards->CreateOnce({.Caster = caster, .DiscardDelay = parameters->Get(caster->id, effect.Delay)});
  if (atOnce) discards->Find(*caster)->Reason = CasterDiscardReason::Ability;  // it may have waited for its rest
}

void CheckOverlapApplier::ApplyInternal(const CheckOverlap& effect, AbilityExecutionContext& ability,
                                        AbilityLifecycle phase) {
  const Ref<Caster>& caster = ability.AbilityCastingContext.Caster;
  if (!caster) return;
  std::array<Ref<Collider>, 50> buffer;
  for (const Ref<Collider>& other :
       Physics::Overlap(*caster->circleCollider, {.layers = effect.overlapLayers}, buffer)) {
    const Ref<Body> body = other->GetBody();
    collisions->Create(
        {.Caster = caster,
         .Other = other->object,
         .OtherCollider = other,
         .RelativeVelocity = caster->characterRigidbody->Velocity() - (body ? body->Velocity() : Vec2(0)),
         .Position = caster->characterRigidbody->Position()});
  }
}

// One ability of a hero may end while another still lets him through.
void BypassObstaclesApplier::ApplyInternal(const BypassObstacles& effect, AbilityExecutionContext& ability,
                                           AbilityLifecycle phase) {
  const Ref<Body>& body = ability.AbilityCastingContext.CasterBody;
  if (phase == AbilityLifecycle::Activation && body)
    bypasses->Create({.ExecutionContext = ability.Serial, .Rigidbody = body, .Layers = effect.layers});
  if (phase == AbilityLifecycle::End)
    bypasses->RemoveAll([&](const ObstacleBypassContext& bypass) { return bypass.ExecutionContext == ability.Serial; });
  if (!body) return;
  LayerMask layers;
  for (const ObstacleBypassContext& bypass : bypasses->Values())
    if (bypass.Rigidbody == body) layers = layers | bypass.Layers;
  for (const Ref<Collider>& collider : body->Colliders()) collider->SetPasses(layers);
}

// --- gravity

void SetGravityMultiplierApplier::ApplyInternal(const SetGravityMultiplier& effect, AbilityExecutionContext& ability,
                                                AbilityLifecycle phase) {
  const Ref<Body>& body = ability.AbilityCastingContext.CasterBody;
  if (phase == AbilityLifecycle::Activation && body) {
    changed->Begin(ability.Serial, body);
    body->SetGravityScale(body->GravityScale() * effect.gravityMultiplier);
  }
  if (phase == AbilityLifecycle::End) changed->End(ability.Serial, effect.revertOnEnd);
}

// --- size

void MultiplyScaleApplier::ApplyInternal(const MultiplyScale& effect, AbilityExecutionContext& ability,
                                         AbilityLifecycle phase) {
  const Ref<Caster>& caster = ability.AbilityCastingContext.Caster;
  if (!caster) return;
  if (phase == AbilityLifecycle::Activation) {
    casters->Create({.ExecutionContext = ability.Serial, .OriginalScale = caster->object->LocalScale()});
    return feedback->PlayFeedback(effect.ActivationFeedback);
  }
  const CasterScaleContext* before = casters->FirstOrDefault(
      [&](const CasterScaleContext& scaled) { return scaled.ExecutionContext == ability.Serial; });
  if (!before) return;
  if (phase == AbilityLifecycle::Update) return Swell(effect, ability, *before);
  if (parameters->Get(caster->id, effect.RevertOnEnd))
    scaling->Create({.SceneObject = caster->object,
                     .StartingScale = caster->object->LocalScale(),
                     .TargetScale = before->OriginalScale,
                     .Duration = effect.RevertDuration,
                     .AnimationCurve = effect.RevertCurve});
  casters->Remove(*before);
}

void MultiplyScaleApplier::Swell(const MultiplyScale& effect, const AbilityExecutionContext& ability,
                                 const CasterScaleContext& before) {
  const Caster& caster = *ability.AbilityCastingContext.Caster;
  const auto* hero = dynamic_cast<const Character*>(&caster);
  const bool held = hero && IsAbilityDisabled(disablers, *hero);
  // Heroes that fly to the left are mirrored, and stay so.
  const Vec3 target =
      held ? before.OriginalScale : parameters->Get(caster.id, effect.Multiplier) * glm::sign(before.OriginalScale);
  const float part = effect.Curve(ability.RunningTime / ability.Duration);
  caster.object->SetLocalScale(before.OriginalScale + (target - before.OriginalScale) * part);
}

void GrowApplier::ApplyInternal(const Grow& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) {
  const Ref<Caster>& caster = ability.AbilityCastingContext.Caster;
  if (phase == AbilityLifecycle::Activation && caster)
    growing->Create(
        {.Caster = caster,
         .Growth = effect.direction * effect.rate * modifiers->GetFloatMultiplierValue<BoostAbilityRange>()});
  if (phase == AbilityLifecycle::End)
    growing->RemoveAll([&](const CasterGrowthContext& growth) { return growth.Caster == caster; });
}

void CasterGrowthSystem::FixedUpdate(float fixedDeltaTime) {
  for (const CasterGrowthContext& growth : growing->Values())
    if (growth.Caster) growth.Caster->GrowRelative(growth.Growth * fixedDeltaTime);
}

ROOM_SYSTEMS(CasterGrowthSystem)
ROOM_SERVICES(RemoveCasterApplier, SetGravityMultiplierApplier, MultiplyScaleApplier, GrowApplier, CheckOverlapApplier,
              BypassObstaclesApplier, CasterApplier<ApplyForce>, CasterApplier<AddTorque>, CasterApplier<SetSpeed>,
              CasterApplier<SetRelativeSpeed>, CasterApplier<SetVelocity>, CasterApplier<SetFacing>,
              CasterApplier<FreezeRotation>, CasterApplier<BecomeKinematic>, CasterApplier<BecomeStatic>,
              CasterApplier<BecomeTrigger>, CasterApplier<MultiplyMass>, CasterApplier<SetScale>,
              CasterApplier<ResetCharacterCollision>, CasterApplier<SetAnimatorPostActivation>,
              CasterApplier<DisableCaster>)
ROOM_QUEUE(ObstacleBypassQueue, 6)
ROOM_QUEUE(CasterScaling, 2)
ROOM_QUEUE(GrowingCasters, 6)

}  // namespace Talvero::Ottrel::Gameplay
