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
  PropulsionSystem(std::shared_ptr<PropulsionBodies> bodies, std::shared_ptr<IVfxPoolManager> vfxPools,
                   std::vector<std::shared_ptr<IRigidbodyCaptor>> captors)
      : bodies(std::move(bodies)), vfxPools(std::move(vfxPools)), captors(std::move(captors)) {}
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  const std::shared_ptr<PropulsionBodies> bodies;
  const std::shared_ptr<IVfxPoolManager> vfxPools;
  const std::vector<std::shared_ptr<IRigidbodyCaptor>> captors;
};

// Swollen heroes shrink to their own size meanwhile, like a balloon that is let go.
class AddPropulsionApplier final : public EffectApplierBase<AddPropulsion> {
 public:
  AddPropulsionApplier(std::shared_ptr<IParameterProvider> parameters, std::shared_ptr<PropulsionBodies> bodies,
                       std::shared_ptr<SceneObjectScaling> scaling, std::shared_ptr<ICharacterProperties> properties,
                       std::shared_ptr<IVfxPoolManager> vfxPools)
      : EffectApplierBase(std::move(parameters)),
        bodies(std::move(bodies)),
        scaling(std::move(scaling)),
        properties(std::move(properties)),
        vfxPools(std::move(vfxPools)) {}

 protected:
  void ApplyInternal(const AddPropulsion& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override;

 private:
  Ref<PoolableVfx> ShowJet(const AddPropulsion& effect, const Character& hero);

  const std::shared_ptr<PropulsionBodies> bodies;
  const std::shared_ptr<SceneObjectScaling> scaling;
  const std::shared_ptr<ICharacterProperties> properties;
  const std::shared_ptr<IVfxPoolManager> vfxPools;
};

}  // namespace Talvero::Ottrel::Gameplay
