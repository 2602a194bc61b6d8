// What waits for its hero's next impact: earthquakes, pushes, shakes and shows.
#pragma once

#include "game-commons/Runtime/Effects/room-effects.h"
#include "gameplay/Runtime/Characters/in-flight.h"
#include "gameplay/Runtime/Effects/effect-applier.h"
#include "gameplay/Runtime/Effects/room-appliers.h"
#include "gameplay/rendering-stack.h"

namespace Talvero::Ottrel::Gameplay {

// Each effect acts once for each time its ability applied it, at the first impact that counts for it.
template <class TEffect>
class ImpactApplier : public EffectApplierBase<TEffect>,
                      public ICasterCollisionReceiver,
                      public ICasterDiscardListener {
 public:
  using EffectApplierBase<TEffect>::EffectApplierBase;
  void ReceiveCollision(const CollisionContext& collision) override;
  void OnCasterDiscarded(const Caster& caster) override;

 protected:
  void ApplyInternal(const TEffect& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override;
  virtual void OnImpact(const TEffect& effect, const CollisionContext& collision) = 0;

 private:
  struct Pending {
    Ref<Gameplay::Caster> Caster;
    std::shared_ptr<const TEffect> Effect;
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

// A push away from a place, up and to both sides, when its time has come.
struct ActivePushOnImpact {
  float Delay = 0;  // seconds
  Vec2 Position{0};
  Vec2 Area{0};          // width and height of what it reaches
  Vec2 Impulse{0};       // on what is to the right of it
  bool XFalloff = true;  // weaker towards the sides
  Ref<Body> Ignored;
};
using ActivePushesOnImpact = ReferenceContextCollectionBase<ActivePushOnImpact>;

class ActivePushOnImpactSystem final : public GameplaySystemBase {
 public:
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  Needs<ActivePushesOnImpact> pushes;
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
 public:
 protected:
  void OnImpact(const PlayVfxOnImpact& effect, const CollisionContext& collision) override;

 private:
  Needs<AbilityExecutionQueue> executions;
  Needs<IVfxPoolManager> vfxPools;
  NeedsRef<RenderingStack> rendering;
};

}  // namespace Talvero::Ottrel::Gameplay
