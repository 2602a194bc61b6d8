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
 public:
  EarthquakeOnImpactApplier(std::shared_ptr<IParameterProvider> parameters,
                            std::shared_ptr<ActiveEarthquakes> earthquakes,
                            std::shared_ptr<ActiveScreenShakes> screenShakes)
      : ImpactApplier(std::move(parameters)),
        earthquakes(std::move(earthquakes)),
        screenShakes(std::move(screenShakes)) {}

 protected:
  void OnImpact(const EarthquakeOnImpact& effect, const CollisionContext& collision) override;

 private:
  const std::shared_ptr<ActiveEarthquakes> earthquakes;
  const std::shared_ptr<ActiveScreenShakes> screenShakes;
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
  explicit ActivePushOnImpactSystem(std::shared_ptr<ActivePushesOnImpact> pushes) : pushes(std::move(pushes)) {}
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  const std::shared_ptr<ActivePushesOnImpact> pushes;
};

class PushOnImpactApplier final : public ImpactApplier<PushOnImpact> {
 public:
  PushOnImpactApplier(std::shared_ptr<IParameterProvider> parameters, std::shared_ptr<ActivePushesOnImpact> pushes)
      : ImpactApplier(std::move(parameters)), pushes(std::move(pushes)) {}

 protected:
  void OnImpact(const PushOnImpact& effect, const CollisionContext& collision) override;

 private:
  const std::shared_ptr<ActivePushesOnImpact> pushes;
};

class ScreenShakeOnImpactApplier final : public ImpactApplier<ScreenShakeOnImpact> {
 public:
  ScreenShakeOnImpactApplier(std::shared_ptr<IParameterProvider> parameters,
                             std::shared_ptr<ActiveScreenShakes> screenShakes)
      : ImpactApplier(std::move(parameters)), screenShakes(std::move(screenShakes)) {}

 protected:
  void OnImpact(const ScreenShakeOnImpact& effect, const CollisionContext& collision) override {
    screenShakes->Create({.Parameters = effect.ScreenShake});
  }

 private:
  const std::shared_ptr<ActiveScreenShakes> screenShakes;
};

// At the hero, or on a line or point of the view.
class VfxOnImpactApplier final : public ImpactApplier<PlayVfxOnImpact> {
 public:
  VfxOnImpactApplier(std::shared_ptr<IParameterProvider> parameters, std::shared_ptr<AbilityExecutionQueue> executions,
                     std::shared_ptr<IVfxPoolManager> vfxPools, Ref<RenderingStack> rendering)
      : ImpactApplier(std::move(parameters)),
        executions(std::move(executions)),
        vfxPools(std::move(vfxPools)),
        rendering(rendering) {}

 protected:
  void OnImpact(const PlayVfxOnImpact& effect, const CollisionContext& collision) override;

 private:
  const std::shared_ptr<AbilityExecutionQueue> executions;
  const std::shared_ptr<IVfxPoolManager> vfxPools;
  const Ref<RenderingStack> rendering;
};

}  // namespace Talvero::Ottrel::Gameplay
