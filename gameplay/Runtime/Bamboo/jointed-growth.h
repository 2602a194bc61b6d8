// Bamboo: chains of segments that grow joint by joint, spring free and fall apart again.
#pragma once

#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "engine/drawing/render.h"
#include "engine/physics/physics.h"
#include "game-commons/Runtime/Effects/spawning-effects.h"
#include "game-commons/Runtime/Pools/scene-object-pool.h"

namespace Talvero::Ottrel::Gameplay {

class JointedSegment : public Component, public IStringPoolableObject {
 public:
  std::string poolId = "bamboo_segment";
  Ref<Body> rigidbody2d;
  Ref<SortingGroup> sortingGroup;

  std::string Id() const override { return poolId; }
  void OnReset() override;
  DESCRIBE(JointedSegment, (Component), poolId, rigidbody2d, sortingGroup)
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

}  // namespace Talvero::Ottrel::Gameplay
