// Bodies that are driven for a while, not quite straight: heroes with a jet, jetpacks without a rider.
#pragma once

#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "commons/Runtime/Vfx/vfx.h"
#include "engine/data/curve.h"
#include "engine/physics/physics.h"

namespace Talvero::Ottrel::Gameplay {

struct ActionPropulsionContext {
  Ref<Body> Rigidbody;
  float Duration = 0, ElapsedTime = 0;  // seconds
  float Force = 0;
  Curve ForceCurve;                                // over its time, from 0 to 1
  Vec2 Direction{1, 0};                            // as the body sees it
  float Frequency = 0, MaxRotationAngle = 0;       // how fast it sways, and how far, in degrees
  Vec2 Seed{0};                                    // each sways in its own way
  Ref<SceneObject> PropulsionApplyTransform = {};  // where it pushes; none: at the centre of mass
  Ref<PoolableVfx> Vfx = {};
  std::function<void()> OnComplete = {};  // not when the body goes before its time
};

using PropulsionBodies = ReferenceContextCollectionBase<ActionPropulsionContext>;

// It stays with the nozzle, and points where that does.
Ref<PoolableVfx> ShowJet(VfxPoolManager& vfxPools, std::string_view vfxKey, SceneObject& nozzle);

}  // namespace Talvero::Ottrel::Gameplay
