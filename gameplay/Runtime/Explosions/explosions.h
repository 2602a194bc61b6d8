// Everything that blows up goes through here: heroes, blocks, projectiles. An explosion hurts what is in reach, pushes
// it, and is seen, heard and felt.
#pragma once

#include "commons/Runtime/Feedback/feedback.h"
#include "commons/Runtime/Gameplay/gameplay-systems.h"
#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "commons/Runtime/Vfx/vfx.h"
#include "game-commons/Runtime/Effects/effect.h"
#include "gameplay/Runtime/Modifiers/modifier-cache.h"
#include "gameplay/Runtime/Physics/damage.h"

namespace Talvero::Ottrel::Gameplay {

struct ActiveScreenShake {
  ScreenShakeParameters Parameters;
  float Elapsed = 0;
};
using ActiveScreenShakes = ReferenceContextCollectionBase<ActiveScreenShake>;

struct IExplosionExecutor {
  virtual void Execute(const ExplosionParameters& parameters, Vec3 position, const Ref<Body>& ignored) = 0;
};
struct IExplosionListener {
  virtual void OnExplosion(const ExplosionParameters& parameters, Vec3 position) = 0;
};

class ExplosionExecutor final : public virtual Service, public IExplosionExecutor {
 public:
  void Execute(const ExplosionParameters& parameters, Vec3 position, const Ref<Body>& ignored) override;

 private:
  void DealDamage(const RadialDamage& effect, Vec2 source, const Ref<Body>& ignored);
  void Push(const RadialImpulse& effect, Vec2 source, const Ref<Body>& ignored);
  void Show(const ExplosionParameters& parameters, Vec3 position);

  Needs<IDamageApplier> damageApplier;
  Needs<IModifierProvider> modifiers;
  Needs<IVfxPoolManager> vfxPools;
  Needs<IFeedbackController> feedback;
  Needs<ActiveScreenShakes> screenShakes;
  NeedsAll<IExplosionListener> listeners;
};

// A ring that runs outwards and pushes each body once.
struct ActiveShockwaveContext {
  float Delay = 0, Duration = 0, ElapsedTime = 0;  // seconds
  float ImpulseAmount = 0;
  float InnerRadius = 0, CurrentRadius = 0, OuterRadius = 0;
  Vec3 Position{0};
  Ref<SceneObject> FollowTarget;
  Ref<PoolableVfx> Vfx;
  std::string FeedbackKey;
  std::vector<Ref<Body>> AffectedRigidbodies;  // MaxAffected at most
};
using ActiveShockwaveQueue = ReferenceContextCollectionBase<ActiveShockwaveContext>;

class ShockwaveSystem final : public GameplaySystemBase {
 public:
  static constexpr size_t MaxAffected = 25;
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  bool Advance(ActiveShockwaveContext& wave, float seconds);  // false: it is over

  Needs<ActiveShockwaveQueue> shockwaves;
  Needs<IVfxPoolManager> vfxPools;
  Needs<IFeedbackController> feedback;
};

}  // namespace Talvero::Ottrel::Gameplay
