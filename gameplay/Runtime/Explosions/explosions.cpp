#include "gameplay/Runtime/Explosions/explosions.h"

#include "commons/Runtime/Feedback/feedback.h"
#include "engine/lists.h"
#include "game-commons/Runtime/Modifiers/modifiers.h"
#include "gameplay/Runtime/Blocks/block.h"
#include "gameplay/Runtime/Modifiers/modifier-cache.h"
#include "gameplay/Runtime/Physics/damage.h"
#include "gameplay/Runtime/Vfx/radial-vfx.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

class ShockwaveSystem final : public GameplaySystemBase {
 public:
  static constexpr size_t MaxAffected = 25;
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  bool Advance(ActiveShockwaveContext& wave, float seconds);  // false: it is over

  Needs<ActiveShockwaveQueue> shockwaves;
  Needs<VfxPoolManager> vfxPools;
  Needs<IFeedbackController> feedback;
};

class RadialDamageExecutor final : public virtual Service, public IRadialDamageExecutor {
 public:
  void ExecuteAtPosition(Vec2 source, const RadialDamage& effect, const Ref<Body>& ignored) override;

 private:
  Needs<DamageApplier> damageApplier;
  Needs<ModifierCache> modifiers;
};

class RadialImpulseExecutor final : public virtual Service, public IRadialImpulseExecutor {
 public:
  void ExecuteAtPosition(Vec2 source, const RadialImpulse& effect, const Ref<Body>& ignored) override;

 private:
  Needs<ModifierCache> modifiers;
};

class RadialPushExecutor final : public virtual Service, public IRadialPushExecutor {
 public:
  void ExecuteAtPosition(Vec2 source, const RadialPush& effect, const Ref<Body>& ignored) override;

 private:
  Needs<ModifierCache> modifiers;
};

class ExplosionExecutor final : public virtual Service, public IExplosionExecutor {
 public:
  void Execute(const ExplosionParameters& parameters, Vec3 position, const Ref<Body>& ignored) override;

 private:
  void Show(const ExplosionParameters& parameters, Vec3 position);

  Needs<IRadialDamageExecutor> radialDamage;
  Needs<IRadialImpulseExecutor> radialImpulse;
  Needs<VfxPoolManager> vfxPools;
  Needs<IFeedbackController> feedback;
  Needs<ActiveScreenShakes> screenShakes;
  NeedsAll<IExplosionListener> listeners;
};

// What an explosion finds. A body is there once for each of its colliders in reach. What is destroyed on the way may
// blow up too, so each explosion has its own list.
struct InReach {
  std::array<Ref<Collider>, 100> buffer;
  const Physics::Colliders all;
  InReach(Vec2 source, float radius) : all(Physics::OverlapCircle(source, radius, {}, buffer)) {}
};

void ExplosionExecutor::Execute(const ExplosionParameters& parameters, Vec3 position, const Ref<Body>& ignored) {
  radialDamage->ExecuteAtPosition(Flat(position), parameters.Damage, ignored);
  radialImpulse->ExecuteAtPosition(Flat(position), parameters.Impulse, ignored);
  Show(parameters, position);
  for (const auto& listener : listeners) listener->OnExplosion(parameters, position);
}

void RadialDamageExecutor::ExecuteAtPosition(Vec2 source, const RadialDamage& effect, const Ref<Body>& ignored) {
  const InReach found(source, effect.Radius * modifiers->GetFloatMultiplierValue<BoostAbilityRange>());
  for (const Ref<Collider>& collider : found.all) {
    const Ref<Body> body = collider ? collider->GetBody() : nullptr;
    if (!body || body == ignored) continue;
    if (const Ref<Damageable> target = body->object->Get<Damageable>())
      damageApplier->DealDamage(*target, effect.Damage);
  }
}

static bool IsKilled(const RadialImpulse& effect, const Block& block) {
  return (effect.SetsOffTnt && block.blockMaterial == BlockMaterial::Explosive) ||
         (effect.DestroysStatics && block.blockMaterial == BlockMaterial::Static);
}

static void CutLoose(const SceneObject& object) {
  for (const Ref<Joint>& joint : object.GetAll<Joint>()) Destroy(*joint);
}

void RadialImpulseExecutor::ExecuteAtPosition(Vec2 source, const RadialImpulse& effect, const Ref<Body>& ignored) {
  const InReach found(source, effect.Radius * modifiers->GetFloatMultiplierValue<BoostAbilityRange>());
  for (const Ref<Collider>& collider : found.all) {
    const Ref<Body> body = collider ? collider->GetBody() : nullptr;
    if (!body) continue;
    if (body->object->Get<Damageable>()) CutLoose(*collider->object);
    const Ref<Block> block = body->object->Get<Block>();
    if (block && IsKilled(effect, *block)) {
      block->InstaKill();
      continue;
    }
    if (body->Type() != BodyType::Dynamic || body == ignored) continue;
    const Vec2 point = collider->ClosestPoint(source);
    body->PushAt(Normalized(point - source) * (effect.Inverted ? -effect.Amount : effect.Amount), point,
                 Force::Impulse);
  }
}

void RadialPushExecutor::ExecuteAtPosition(Vec2 source, const RadialPush& effect, const Ref<Body>& ignored) {
  const InReach found(source, effect.Radius * modifiers->GetFloatMultiplierValue<BoostAbilityRange>());
  for (const Ref<Collider>& collider : found.all) {
    const Ref<Body> body = collider->GetBody();
    if (!body || body->Type() != BodyType::Dynamic || body == ignored) continue;
    const Vec2 point = collider->ClosestPoint(source);
    const float distance = glm::distance(source, body->Position());
    body->PushAt(Normalized(point - source) * effect.Amount / std::max(distance * distance, 1.0f), point);
  }
}

void ExplosionExecutor::Show(const ExplosionParameters& parameters, Vec3 position) {
  const Ref<PoolableVfx> vfx = vfxPools->Show(parameters.EffectKey, Vec3(Flat(position), -2));
  if (const auto radial = As<IRadialVfx>(vfx)) radial->SetRadius(parameters.Impulse.Radius);
  feedback->PlayFeedback(parameters.FeedbackKey);
  if (parameters.ScreenShake.Duration > 0) screenShakes->Create({.Parameters = parameters.ScreenShake});
}

// --- shockwaves

void ShockwaveSystem::FixedUpdate(float fixedDeltaTime) {
  for (ActiveShockwaveContext& wave : shockwaves->Values()) {
    if (Advance(wave, fixedDeltaTime)) continue;
    vfxPools->Return(wave.Vfx);
    shockwaves->SafeRemove(wave);
  }
}

static void PushOnce(ActiveShockwaveContext& wave, const Ref<Collider>& collider, Vec2 center) {
  const Ref<Body> body = collider ? collider->GetBody() : nullptr;
  if (!body) return;
  const Ref<Block> block = body->object->Get<Block>();
  if (block && block->blockMaterial == BlockMaterial::Static) return block->InstaKill();

  auto& pushed = wave.AffectedRigidbodies;
  if (IsIn(body, pushed) || body->Type() != BodyType::Dynamic ||
      glm::distance(body->Position(), center) <= wave.InnerRadius)
    return;
  pushed.push_back(body);
  const Vec2 point = collider->ClosestPoint(center);
  body->PushAt(Normalized(point - center) * wave.ImpulseAmount, point, Force::Impulse);
}

bool ShockwaveSystem::Advance(ActiveShockwaveContext& wave, float seconds) {
  const auto radial = As<IRadialVfx>(wave.Vfx);
  if (wave.Delay > 0) {
    wave.Delay -= seconds;
    if (radial) radial->SetRadius(0);
    if (wave.Delay > 0) return true;
  }
  if (wave.ElapsedTime <= 0) feedback->PlayFeedback(wave.FeedbackKey);

  const Vec2 center = Flat(wave.FollowTarget ? wave.FollowTarget->Position() : wave.Position);
  const InReach found(center, wave.CurrentRadius);
  for (const Ref<Collider>& collider : found.all)
    if (wave.AffectedRigidbodies.size() < MaxAffected) PushOnce(wave, collider, center);
  if (wave.ElapsedTime >= wave.Duration || wave.AffectedRigidbodies.size() == MaxAffected) return false;

  wave.CurrentRadius = Lerp(wave.InnerRadius, wave.OuterRadius, wave.ElapsedTime / wave.Duration);
  wave.ElapsedTime += seconds;
  if (radial) {
    wave.Vfx->object->SetPosition(Vec3(center, -2));
    radial->SetRadius(wave.CurrentRadius);
    radial->SetIntensity(wave.ElapsedTime / wave.Duration);
  }
  return true;
}

ROOM_SYSTEMS(ShockwaveSystem)
ROOM_SERVICES(ExplosionExecutor, RadialDamageExecutor, RadialImpulseExecutor, RadialPushExecutor)
ROOM_QUEUE(ActiveScreenShakes, 2)
ROOM_QUEUE(ActiveShockwaveQueue, 8)

}  // namespace Talvero::Ottrel::Gameplay
