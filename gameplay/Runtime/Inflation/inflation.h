// Others are blown up like balloons: at once, or by something that flies to them first.
#pragma once

#include "gameplay/Runtime/Effects/target-appliers.h"

namespace Talvero::Ottrel::Gameplay {

struct InflateTargetContext {
  Ref<Damageable> Target;
  Vec3 OriginalScale{1};
  float Amount = 1;                     // times its size, where the curve is 1
  float Duration = 0, ElapsedTime = 0;  // seconds
  Curve ScaleCurve;
  bool Bursts = false;  // at the end
};
using InflatableTargets = ReferenceContextCollectionBase<InflateTargetContext>;

class InflateTargetsSystem final : public GameplaySystemBase {
 public:
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  Needs<InflatableTargets> inflating;
};

// Flies straight to its target, wherever that goes.
struct BasicProjectileContext {
  Ref<SceneObject> Projectile, Target;
  float Speed = 0;
  float ZPosition = 0;
  float HitForce = 0;  // how fast the target spins then, in degrees a second
  std::function<void()> ReachedCallback;
};
using BasicProjectiles = ReferenceContextCollectionBase<BasicProjectileContext>;

class BasicProjectilesSystem final : public GameplaySystemBase {
 public:
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  Needs<BasicProjectiles> flying;
};

class InflateTargetsApplier final : public EffectApplierBase<InflateTargets> {
 protected:
  void ApplyInternal(const InflateTargets& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override;

 private:
  Needs<AbilityTargets> targets;
  Needs<InflatableTargets> inflating;
};

// Enemies first, then blocks; hanging ones pop.
class InflateTargetsWithProjectilesApplier final : public EffectApplierBase<InflateTargetsWithProjectiles> {
 protected:
  void ApplyInternal(const InflateTargetsWithProjectiles& effect, AbilityExecutionContext& ability,
                     AbilityLifecycle phase) override;

 private:
  void Shoot(const InflateTargetsWithProjectiles& effect, const Caster& caster, const Ref<Damageable>& target,
             std::function<void()> reached);

  Needs<AbilityTargets> targets;
  Needs<InflatableTargets> inflating;
  Needs<BasicProjectiles> flying;
};

}  // namespace Talvero::Ottrel::Gameplay
