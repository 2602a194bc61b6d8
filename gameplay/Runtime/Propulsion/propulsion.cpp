#include "gameplay/Runtime/Propulsion/propulsion.h"

#include "commons/Runtime/Vfx/vfx.h"
#include "engine/geometry.h"
#include "engine/random.h"
#include "game-commons/Runtime/Effects/body-effects.h"
#include "gameplay/Runtime/Characters/character-properties.h"
#include "gameplay/Runtime/Effects/effect-applier.h"
#include "gameplay/Runtime/Effects/object-scaling.h"
#include "gameplay/Runtime/Physics/captors.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

class PropulsionSystem final : public GameplaySystemBase {
 public:
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  Needs<PropulsionBodies> bodies;
  Needs<VfxPoolManager> vfxPools;
  NeedsAll<IRigidbodyCaptor> captors;
};

// Swollen heroes shrink to their own size meanwhile, like a balloon that is let go.
class AddPropulsionApplier final : public EffectApplierBase<AddPropulsion> {
 protected:
  void ApplyInternal(const AddPropulsion& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override;

 private:
  Needs<PropulsionBodies> bodies;
  Needs<SceneObjectScaling> scaling;
  Needs<ICharacterProperties> properties;
  Needs<VfxPoolManager> vfxPools;
};

Ref<PoolableVfx> ShowJet(VfxPoolManager& vfxPools, std::string_view vfxKey, SceneObject& nozzle) {
  const Ref<PoolableVfx> jet = vfxPools.Show(vfxKey, nozzle.Position());
  if (!jet) return nullptr;
  jet->object->SetParent(&nozzle, Keep::Local);
  jet->object->SetLocalPosition(Vec3(0));
  jet->object->SetLocalEulerAngles(Vec3(0));
  return jet;
}

static void Drive(const ActionPropulsionContext& drive, float part) {
  Body& body = *drive.Rigidbody;
  const float noise = Noise(drive.Seed + Vec2(Time::Now() * drive.Frequency));
  const float sway = (2 * noise - 1) * drive.MaxRotationAngle;
  const Vec2 way = Normalized(Rotated(drive.Direction, body.Rotation() + sway));
  const Ref<SceneObject>& from = drive.PropulsionApplyTransform;
  body.PushAt(way * drive.ForceCurve(part) * drive.Force, from ? Flat(from->Position()) : body.CenterOfMass());
}

void PropulsionSystem::FixedUpdate(float fixedDeltaTime) {
  for (ActionPropulsionContext& drive : bodies->Values()) {
    if (IsHeld(captors, drive.Rigidbody)) continue;
    const bool isThere = drive.Rigidbody && drive.Rigidbody->Simulated() && drive.Rigidbody->object->IsActive();
    if (isThere && drive.ElapsedTime < drive.Duration) {
      Drive(drive, drive.ElapsedTime / drive.Duration);
      drive.ElapsedTime += fixedDeltaTime;
      continue;
    }
    vfxPools->Return(drive.Vfx);  // first: the body may be destroyed now, with all that hangs on it
    if (isThere && drive.OnComplete) drive.OnComplete();
    bodies->SafeRemove(drive);
  }
}

void AddPropulsionApplier::ApplyInternal(const AddPropulsion& effect, AbilityExecutionContext& ability,
                                         AbilityLifecycle phase) {
  const Ref<Character> hero = As<Character>(ability.AbilityCastingContext.Caster);
  if (!hero) return;
  const float duration = parameters->Get(hero->id, effect.Duration);
  if (duration <= 0) return;
  const Vec3 size = hero->object->LocalScale();
  SceneObject* nozzle = hero->object->Child(effect.TransformName);
  scaling->Create({.SceneObject = hero->object,
                   .StartingScale = size,
                   .TargetScale = properties->GetScale(hero->id) * glm::sign(size),
                   .Duration = duration,
                   .AnimationCurve = effect.ScaleOverTime});
  bodies->Create({.Rigidbody = hero->characterRigidbody,
                  .Duration = duration,
                  .Force = parameters->Get(hero->id, effect.Force),
                  .ForceCurve = effect.ForceOverTime,
                  .Frequency = effect.Frequency,
                  .MaxRotationAngle = effect.MaxAngleDelta,
                  .Seed = Random::InCircle(),
                  .Vfx = ShowJet(*vfxPools, effect.VfxKey, nozzle ? *nozzle : *hero->object),
                  .OnComplete = [hero, reverts = effect.RevertPostActivationOnEnd] {
                    if (reverts) hero->visuals->SetPostActivation(false);
                  }});
}

ROOM_SYSTEMS(PropulsionSystem)
ROOM_SERVICES(AddPropulsionApplier)
ROOM_QUEUE(PropulsionBodies, 4)

}  // namespace Talvero::Ottrel::Gameplay
