#include "gameplay/Runtime/Effects/impact-appliers.h"

#include "game-commons/Runtime/Effects/room-effects.h"
#include "gameplay/Runtime/Blocks/block.h"
#include "gameplay/Runtime/Characters/caster-collisions.h"
#include "gameplay/Runtime/Characters/caster-discards.h"
#include "gameplay/Runtime/Effects/effect-applier.h"
#include "gameplay/Runtime/Effects/room-appliers.h"
#include "gameplay/Runtime/Explosions/explosions.h"
#include "gameplay/announce.h"
#include "gameplay/rendering-stack.h"

namespace Talvero::Ottrel::Gameplay {

class ActivePushOnImpactSystem final : public GameplaySystemBase {
 public:
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  Needs<ActivePushesOnImpact> pushes;
};

// Each effect acts once for each time its ability applied it, at the first impact that counts for it.
template <class TEffect>
class ImpactApplier : public EffectApplierBase<TEffect>,
                      public ICasterCollisionReceiver,
                      public ICasterDiscardListener {
 public:
  void ReceiveCollision(const CollisionContext& collision) override;
  void OnCasterDiscarded(const Caster& caster) override;

 protected:
  void ApplyInternal(const TEffect& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override;
  virtual void OnImpact(const TEffect& effect, const CollisionContext& collision) = 0;

 private:
  struct Pending {
    Ref<Caster> caster;
    std::shared_ptr<const TEffect> effect;
  };
  std::vector<Pending> pending;
};

class EarthquakeOnImpactApplier final : public ImpactApplier<EarthquakeOnImpact> {
 protected:
  void OnImpact(const EarthquakeOnImpact& effect, const CollisionContext& collision) override;

 private:
  Needs<ActiveEarthquakes> earthquakes;
  Needs<ActiveScreenShakes> screenShakes;
};

class PushOnImpactApplier final : public ImpactApplier<PushOnImpact> {
 protected:
  void OnImpact(const PushOnImpact& effect, const CollisionContext& collision) override;

 private:
  Needs<ActivePushesOnImpact> pushes;
};

class ScreenShakeOnImpactApplier final : public ImpactApplier<ScreenShakeOnImpact> {
 protected:
  void OnImpact(const ScreenShakeOnImpact& effect, const CollisionContext& collision) override {
    screenShakes->Create({.Parameters = effect.ScreenShake});
  }

 private:
  Needs<ActiveScreenShakes> screenShakes;
};

// At the hero, or on a line or point of the view.
class VfxOnImpactApplier final : public ImpactApplier<PlayVfxOnImpact> {
 protected:
  void OnImpact(const PlayVfxOnImpact& effect, const CollisionContext& collision) override;

 private:
  Needs<AbilityExecutionQueue> executions;
  Needs<VfxPoolManager> vfxPools;
  NeedsRef<RenderingStack> rendering;
};

template <class TEffect>
void ImpactApplier<TEffect>::ApplyInternal(const TEffect& effect, AbilityExecutionContext& ability,
                                           AbilityLifecycle phase) {
  if (const Ref<Caster>& caster = ability.AbilityCastingContext.Caster)
    pending.push_back({caster, std::shared_ptr<const TEffect>(ability.Effects, &effect)});
}

static bool IsStatic(const SceneObject& object) {
  const Ref<Block> block = object.Get<Block>();
  return block && block->IsStatic();
}

template <class TEffect>
void ImpactApplier<TEffect>::ReceiveCollision(const CollisionContext& collision) {
  if (pending.empty()) return;
  std::vector<Pending> due;  // acting may bring more of them
  std::erase_if(pending, [&](const Pending& waiting) {
    const auto* choosy = dynamic_cast<const ImpactEffectBase*>(waiting.effect.get());
    if (waiting.caster != collision.Caster || (choosy && choosy->IgnoreStatics && IsStatic(*collision.Other)))
      return false;
    due.push_back(waiting);
    return true;
  });
  for (auto newest = due.rbegin(); newest != due.rend(); ++newest) OnImpact(*newest->effect, collision);
}

template <class TEffect>
void ImpactApplier<TEffect>::OnCasterDiscarded(const Caster& caster) {
  std::erase_if(pending, [&](const Pending& waiting) { return waiting.caster.TryGet() == &caster; });
}

template class ImpactApplier<EarthquakeOnImpact>;
template class ImpactApplier<PushOnImpact>;
template class ImpactApplier<ScreenShakeOnImpact>;
template class ImpactApplier<PlayVfxOnImpact>;

void EarthquakeOnImpactApplier::OnImpact(const EarthquakeOnImpact& effect, const CollisionContext& collision) {
  const Vec2 area = parameters->Get(collision.Caster->id, effect.Area);
  earthquakes->Create({.Parameters = effect.EarthquakeParameters, .Bounds = Box::Around(collision.Position, area)});
  screenShakes->Create({.Parameters = effect.EarthquakeParameters.ToScreenShakeParameters()});
}

static void Execute(const ActivePushOnImpact& push) {
  std::array<Ref<Collider>, 50> buffer;
  for (const Ref<Collider>& collider : Physics::OverlapBox(push.Position, push.Area, 0, {}, buffer)) {
    const Ref<Body> body = collider->GetBody();
    if (!body || body->Type() != BodyType::Dynamic || body == push.Ignored) continue;
    const float way = body->Position().x - push.Position.x;
    const float nearness = push.XFalloff ? 1 - Clamp01(std::abs(way) / (push.Area.x / 2)) : 1;
    body->Push({(way < 0 ? -push.Impulse.x : push.Impulse.x) * nearness, push.Impulse.y}, Force::Impulse);
  }
}

void ActivePushOnImpactSystem::FixedUpdate(float fixedDeltaTime) {
  for (ActivePushOnImpact& push : pushes->Values()) {
    if (push.Delay > 0) {
      push.Delay -= fixedDeltaTime;
      continue;
    }
    Execute(push);
    pushes->SafeRemove(push);
  }
}

void PushOnImpactApplier::OnImpact(const PushOnImpact& effect, const CollisionContext& collision) {
  const Caster& caster = *collision.Caster;
  pushes->Create({.Delay = effect.Delay,
                  .Position = collision.Position,
                  .Area = parameters->Get(caster.id, effect.Area),
                  .Impulse = parameters->Get(caster.id, effect.Impulse),
                  .XFalloff = effect.XFalloff,
                  .Ignored = caster.characterRigidbody});
}

void VfxOnImpactApplier::OnImpact(const PlayVfxOnImpact& effect, const CollisionContext& collision) {
  const bool isRunning = executions->Any(
      [&](const AbilityExecutionContext& ability) { return ability.AbilityCastingContext.Caster == collision.Caster; });
  if (!isRunning && !effect.AllowPlayAfterEffect) return;
  const Vec2 hero = Flat(collision.Caster->object->Position());
  const Vec2 view = rendering->GameCamera->ViewportToWorld(effect.ViewportRelativePosition);
  vfxPools->Show(effect.VfxKey, {effect.UseRelativeX ? view.x : hero.x, effect.UseRelativeY ? view.y : hero.y, 0});
}

ROOM_SYSTEMS(ActivePushOnImpactSystem)
ROOM_SERVICES(EarthquakeOnImpactApplier, PushOnImpactApplier, ScreenShakeOnImpactApplier, VfxOnImpactApplier)
ROOM_QUEUE(ActivePushesOnImpact, 2)

}  // namespace Talvero::Ottrel::Gameplay
