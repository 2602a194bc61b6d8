#include "gameplay/Runtime/Inflation/inflation.h"

#include "engine/lists.h"
#include "engine/random.h"
#include "game-commons/Runtime/Effects/target-effects.h"
#include "game-commons/Runtime/Modifiers/modifiers.h"
#include "game-commons/layer-constants.h"
#include "gameplay/Runtime/Blocks/block.h"
#include "gameplay/Runtime/Effects/effect-applier.h"
#include "gameplay/announce.h"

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

class InflateTargetsWithProjectilesApplier final : public EffectApplierBase<InflateTargetsWithProjectiles> {
 protected:
  void ApplyInternal(const InflateTargetsWithProjectiles& effect, AbilityExecutionContext& ability,
                     AbilityLifecycle phase) override;

 private:
  std::vector<Ref<Damageable>> Choose(const InflateTargetsWithProjectiles& effect, const Caster& caster,
                                      const std::vector<AbilityTargetContext>& marked) const;
  void Shoot(const InflateTargetsWithProjectiles& effect, const Caster& caster, const Ref<Damageable>& target,
             std::function<void()> reached);

  Needs<AbilityTargets> targets;
  Needs<InflatableTargets> inflating;
  Needs<BasicProjectiles> flying;
};

void InflateTargetsSystem::FixedUpdate(float fixedDeltaTime) {
  for (InflateTargetContext& one : inflating->Values()) {
    if (!one.Target) {
      inflating->SafeRemove(one);
      continue;
    }
    one.ElapsedTime += fixedDeltaTime;
    const float part = one.ScaleCurve(one.ElapsedTime / one.Duration);
    one.Target->object->SetLocalScale(one.OriginalScale * (1 + (one.Amount - 1) * part));
    if (one.ElapsedTime < one.Duration) continue;
    if (one.Bursts) one.Target->InstaKill();
    inflating->SafeRemove(one);
  }
}

static void Hit(const BasicProjectileContext& shot) {
  const Ref<Body> body = shot.Target->Get<Body>();
  if (body && shot.HitForce > 0) body->SetAngularVelocity(Random::Range(0, 2) ? shot.HitForce : -shot.HitForce);
  if (shot.ReachedCallback) shot.ReachedCallback();
}

void BasicProjectilesSystem::FixedUpdate(float fixedDeltaTime) {
  for (BasicProjectileContext& shot : flying->Values()) {
    if (shot.Projectile && shot.Target) {
      const Vec2 from = Flat(shot.Projectile->Position()), way = Flat(shot.Target->Position()) - from;
      const float step = shot.Speed * fixedDeltaTime;
      if (glm::length(way) > step) {
        shot.Projectile->SetPosition(Vec3(from + Normalized(way) * step, shot.ZPosition));
        shot.Projectile->SetRight(way);
        continue;
      }
      Hit(shot);
    }
    if (shot.Projectile) Destroy(*shot.Projectile);
    flying->SafeRemove(shot);
  }
}

// --- who is blown up

static bool IsInflated(const Damageable& target) {
  return target.object->Layer() == LayerConstants::InflatedObjectsLayer();
}
// What hangs on it falls once it is gone.
static bool IsBalloon(const Damageable& target) {
  const auto* block = dynamic_cast<const Block*>(&target);
  return block && block->IsStatic();
}
static bool IsEnemy(const Damageable& target) { return target.object->Layer() == LayerConstants::EnemiesLayer(); }

// Once is enough for each.
static void Inflate(InflatableTargets& inflating, const Ref<Damageable>& target, const InflateTargetContext& how) {
  SceneObject& object = *target->object;
  if (IsInflated(*target)) return;
  object.SetLayer(LayerConstants::InflatedObjectsLayer(), true);
  InflateTargetContext& context = inflating.Create(how);
  context.Target = target;
  context.OriginalScale = object.LocalScale();
}

void InflateTargetsApplier::ApplyInternal(const InflateTargets& effect, AbilityExecutionContext& ability,
                                          AbilityLifecycle phase) {
  const std::string id = ability.AbilityCastingContext.Id();
  for (const AbilityTargetContext& target : targets->GetTargets(ability.Serial))
    if (IsEnemy(*target.Target))
      Inflate(*inflating, target.Target,
              {.Amount = parameters->Get(id, effect.Amount),
               .Duration = parameters->Get(id, effect.Duration),
               .ScaleCurve = effect.ScaleCurve});
}

void InflateTargetsWithProjectilesApplier::ApplyInternal(const InflateTargetsWithProjectiles& effect,
                                                         AbilityExecutionContext& ability, AbilityLifecycle phase) {
  const Ref<Caster>& caster = ability.AbilityCastingContext.Caster;
  if (!caster) return;
  const std::vector<AbilityTargetContext> marked = targets->GetTargets(ability.Serial);
  if (parameters->Get(caster->id, effect.PopBalloons))
    for (const AbilityTargetContext& one : marked)
      if (IsBalloon(*one.Target)) Shoot(effect, *caster, one.Target, [target = one.Target] { target->InstaKill(); });

  const InflateTargetContext how{.Amount = parameters->Get(caster->id, effect.Amount),
                                 .Duration = parameters->Get(caster->id, effect.Duration),
                                 .ScaleCurve = effect.ScaleCurve};
  const bool kills = parameters->Get(caster->id, effect.InstaKillEnemies);
  const float gravity = parameters->Get(caster->id, effect.TargetGravityScale);
  for (const Ref<Damageable>& target : Choose(effect, *caster, marked))
    Shoot(effect, *caster, target, [inflating = inflating, target, how = how, kills, gravity]() mutable {
      if (const Ref<Body> body = target->GetBody()) body->SetGravityScale(gravity);
      how.Bursts = kills && IsEnemy(*target);
      Inflate(*inflating, target, how);
    });
}

// Enemies before blocks, and each once.
std::vector<Ref<Damageable>> InflateTargetsWithProjectilesApplier::Choose(
    const InflateTargetsWithProjectiles& effect, const Caster& caster,
    const std::vector<AbilityTargetContext>& marked) const {
  const bool blocks = parameters->Get(caster.id, effect.InflateBlocks);
  std::vector<Ref<Damageable>> chosen;
  for (const auto& [ability, target, body] : marked)
    if ((blocks || !As<Block>(target)) && !IsBalloon(*target) && !IsInflated(*target) && !IsIn(target, chosen))
      chosen.push_back(target);
  std::stable_partition(chosen.begin(), chosen.end(), [](const Ref<Damageable>& target) { return IsEnemy(*target); });
  chosen.resize(std::min<size_t>(chosen.size(), std::max(parameters->Get(caster.id, effect.Count), 1)));
  return chosen;
}

void InflateTargetsWithProjectilesApplier::Shoot(const InflateTargetsWithProjectiles& effect, const Caster& caster,
                                                 const Ref<Damageable>& target, std::function<void()> reached) {
  const Vec2 to = Flat(target->object->Position()), from = caster.circleCollider->ClosestPoint(to);
  SceneObject& shot = Clone(*effect.ProjectileTemplate, Vec3(from, effect.ZPosition), 0);
  if (to != from) shot.SetRight(to - from);
  flying->Create({.Projectile = &shot,
                  .Target = target->object,
                  .Speed = parameters->Get(caster.id, effect.Speed),
                  .ZPosition = effect.ZPosition,
                  .HitForce = parameters->Get(caster.id, effect.HitForce),
                  .ReachedCallback = std::move(reached)});
}

ROOM_SYSTEMS(BasicProjectilesSystem, InflateTargetsSystem)
ROOM_SERVICES(InflateTargetsApplier, InflateTargetsWithProjectilesApplier)
ROOM_QUEUE(BasicProjectiles, 15)
ROOM_QUEUE(InflatableTargets, 15)

}  // namespace Talvero::Ottrel::Gameplay
