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
  GrowJointedSystem();
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  void Build(GrowJointedContext& chain);
  void Join(JointedSegment& above, JointedSegment& below, const GrowJointed& effect);
  void Grow(GrowJointedContext& chain, float seconds);
  void Release(const GrowJointedContext& chain);

  Needs<GrowJointedCasters> growing;
  Needs<ActiveJointedSegments> grown;
  Needs<JointedSegmentsPool> pool;
  Needs<IFeedbackController> feedback;
  Needs<IVfxPoolManager> vfxPools;
};

class ActiveSegmentsSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override;

 private:
  Needs<ActiveJointedSegments> grown;
  Needs<JointedSegmentsPool> pool;
};

class GrowJointedApplier final : public EffectApplierBase<GrowJointed> {
 protected:
  void ApplyInternal(const GrowJointed& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override;

 private:
  GrowJointedContext ChainOf(const GrowJointed& effect, const std::string& hero) const;

  Needs<IModifierProvider> modifiers;
  Needs<GrowJointedCasters> growing;
  Needs<RoomEnemyContext> enemies;
  Needs<IPowerScaleProvider> powerScale;
};

}  // namespace Talvero::Ottrel::Gameplay
