// Bamboo: chains of segments that grow joint by joint, spring free and fall apart again.
#pragma once

#include "game-commons/Runtime/Effects/spawning-effects.h"
#include "game-commons/Runtime/Pools/deck-templates.h"
#include "gameplay/Runtime/Bodies/bodies.h"
#include "gameplay/Runtime/Effects/effect-applier.h"
#include "gameplay/Runtime/Modifiers/modifier-cache.h"
#include "gameplay/Runtime/Power/power.h"
#include "gameplay/Runtime/Rooms/room-context.h"

namespace Talvero::Ottrel::Gameplay {

class DeckJointedSegmentTemplateProvider final : public DeckPoolableTemplateProvider<JointedSegment> {
 public:
  using DeckPoolableTemplateProvider::DeckPoolableTemplateProvider;

 protected:
  std::vector<std::string> AddressesIn(const EffectConfigurationBase& effect) const override;
};
class JointedSegmentsPool final : public PoolableTemplatePool<JointedSegment> {
 public:
  using PoolableTemplatePool::PoolableTemplatePool;
};

// Tells where a joint of its object broke.
class JointBreakTracker : public Component {
 public:
  std::string breakVfxKey;
  void OnJointBreak(Joint& joint) override;
  DESCRIBE(JointBreakTracker, (Component), breakVfxKey)
};
struct JointBreakContext {
  std::string VfxKey;
  Vec2 Position{0};
};

struct GrowJointedContext {
  const GrowJointed* Effect = nullptr;  // how its segments are made and joined
  std::string BaseSegmentTemplate;
  std::vector<std::string> SegmentTemplates;  // of the others, by lot
  int Count = 0;
  Vec3 SpawnPosition{0};
  float SpawnRotation = 0;
  Vec2 Velocity{0};
  float Lifetime = 0, SpringForce = 0, Bounciness = 0, SegmentMass = 0;

  std::vector<Ref<JointedSegment>> Segments = {};  // from the top down, once they are there
  int CurrentGrowthSegment = 0;
  float Accumulator = 0;  // seconds that it has been growing
};
using GrowJointedCasters = ReferenceContextCollectionBase<GrowJointedContext>;

struct ActiveJointedSegment {
  Ref<JointedSegment> Segment;
  float Lifetime = 0;  // seconds left
};
using ActiveJointedSegments = ReferenceContextCollectionBase<ActiveJointedSegment>;

class GrowJointedSystem final : public GameplaySystemBase {
 public:
  GrowJointedSystem(std::shared_ptr<GrowJointedCasters> growing, std::shared_ptr<ActiveJointedSegments> grown,
                    std::shared_ptr<JointedSegmentsPool> pool, std::shared_ptr<IFeedbackController> feedback,
                    std::shared_ptr<IVfxPoolManager> vfxPools);
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  void Build(GrowJointedContext& chain);
  void Join(JointedSegment& above, JointedSegment& below, const GrowJointed& effect);
  void Grow(GrowJointedContext& chain, float seconds);
  void Release(const GrowJointedContext& chain);

  const std::shared_ptr<GrowJointedCasters> growing;
  const std::shared_ptr<ActiveJointedSegments> grown;
  const std::shared_ptr<JointedSegmentsPool> pool;
  const std::shared_ptr<IFeedbackController> feedback;
};

class ActiveSegmentsSystem final : public GameplaySystemBase {
 public:
  ActiveSegmentsSystem(std::shared_ptr<ActiveJointedSegments> grown, std::shared_ptr<JointedSegmentsPool> pool)
      : grown(std::move(grown)), pool(std::move(pool)) {}
  void Update(float deltaTime) override;

 private:
  const std::shared_ptr<ActiveJointedSegments> grown;
  const std::shared_ptr<JointedSegmentsPool> pool;
};

class GrowJointedApplier final : public EffectApplierBase<GrowJointed> {
 public:
  GrowJointedApplier(std::shared_ptr<IParameterProvider> parameters, std::shared_ptr<IModifierProvider> modifiers,
                     std::shared_ptr<GrowJointedCasters> growing, std::shared_ptr<RoomEnemyContext> enemies,
                     std::shared_ptr<IPowerScaleProvider> powerScale)
      : EffectApplierBase(std::move(parameters)),
        modifiers(std::move(modifiers)),
        growing(std::move(growing)),
        enemies(std::move(enemies)),
        powerScale(std::move(powerScale)) {}

 protected:
  void ApplyInternal(const GrowJointed& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override;

 private:
  GrowJointedContext ChainOf(const GrowJointed& effect, const std::string& hero) const;

  const std::shared_ptr<IModifierProvider> modifiers;
  const std::shared_ptr<GrowJointedCasters> growing;
  const std::shared_ptr<RoomEnemyContext> enemies;
  const std::shared_ptr<IPowerScaleProvider> powerScale;
};

}  // namespace Talvero::Ottrel::Gameplay
