// Everything that blows up goes through here: heroes, blocks, projectiles. An explosion hurts what is in reach, pushes
// it, and is seen, heard and felt.
#pragma once

#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "commons/Runtime/Vfx/vfx.h"
#include "engine/physics/physics.h"
#include "game-commons/Runtime/Effects/effect.h"

namespace Talvero::Ottrel::Gameplay {

struct ActiveScreenShake {
  ScreenShakeParameters Parameters;
  float Elapsed = 0;
};
using ActiveScreenShakes = ReferenceContextCollectionBase<ActiveScreenShake>;

// One part of an explosion by itself: it hurts or pushes all bodies around a place but one. A body feels it once for
// each of its colliders in reach.
template <class TRadialEffect>
struct IRadialEffectExecutor {
  virtual void ExecuteAtPosition(Vec2 source, const TRadialEffect& effect, const Ref<Body>& ignored) = 0;
};
using IRadialDamageExecutor = IRadialEffectExecutor<RadialDamage>;
using IRadialImpulseExecutor = IRadialEffectExecutor<RadialImpulse>;
using IRadialPushExecutor = IRadialEffectExecutor<RadialPush>;  // a steady wind, weaker from a metre on

struct IExplosionExecutor {
  virtual void Execute(const ExplosionParameters& parameters, Vec3 position, const Ref<Body>& ignored) = 0;
};
struct IExplosionListener {
  virtual void OnExplosion(const ExplosionParameters& parameters, Vec3 position) = 0;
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

}  // namespace Talvero::Ottrel::Gameplay
