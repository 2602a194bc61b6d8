// Bodies that are driven for a while, not quite straight: heroes with a jet.
#pragma once

#include "gameplay/Runtime/Characters/character-properties.h"
#include "gameplay/Runtime/Effects/body-appliers.h"
#include "gameplay/Runtime/Physics/damage.h"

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

class PropulsionSystem final : public GameplaySystemBase {
 public:
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  Needs<PropulsionBodies> bodies;
  Needs<IVfxPoolManager> vfxPools;
  NeedsAll<IRigidbodyCaptor> captors;
};

// Swollen heroes shrink to their own size meanwhile, like a balloon that is let go.
class AddPropulsionApplier final : public EffectApplierBase<AddPropulsion> {
 protected:
  void ApplyInternal(const AddPropulsion& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override;

 private:
  Ref<PoolableVfx> ShowJet(const AddPropulsion& effect, const Character& hero);

  Needs<PropulsionBodies> bodies;
  Needs<SceneObjectScaling> scaling;
  Needs<ICharacterProperties> properties;
  Needs<IVfxPoolManager> vfxPools;
};

}  // namespace Talvero::Ottrel::Gameplay
