// Cuts in the ground: their shape for the clipper, and the pictures of holes that show them.
#pragma once

#include "engine/physics/physics.h"
#include "game-commons/Runtime/Pools/scene-object-pool.h"

namespace Talvero::Ottrel::Commons::inline Destruction {

BOOST_DEFINE_ENUM_CLASS(ClipColliderPrimitive, Circle, Box, HorizontalCapsule)

// A circle's Size.x is its radius. A capsule is Size.x long and Size.y thick, lying along the x axis turned by Angle.
struct PrimitiveClipColliderDescription {
  Vec2 Position{0};
  ClipColliderPrimitive Primitive = ClipColliderPrimitive::Circle;
  Vec2 Size{0};
  float Angle = 0;  // degrees
};

class TerrainCutout : public Component, public IStringPoolableObject {
 public:
  std::string poolId;
  std::string Id() const override { return poolId; }
  void OnReset() override {}
  DESCRIBE(TerrainCutout, (Component), poolId)
};

// Grows with what cuts; the ground itself is cut when it is done.
class ProgressiveTerrainCutout : public TerrainCutout {
 public:
  virtual void Initialize(Vec2 worldPosition, Vec2 size) = 0;
  virtual void ProgressTo(Vec2 worldPosition) = 0;
  virtual PrimitiveClipColliderDescription GetColliderDescription() const = 0;
  DESCRIBE(ProgressiveTerrainCutout, (TerrainCutout))
};

// A tunnel: two discs and the bar between them, each of size 1.
class CapsuleTerrainCutout : public ProgressiveTerrainCutout {
 public:
  Ref<SceneObject> startCircle, endCircle, joiningRectangle;
  void Initialize(Vec2 worldPosition, Vec2 size) override;
  void ProgressTo(Vec2 worldPosition) override;
  PrimitiveClipColliderDescription GetColliderDescription() const override;
  DESCRIBE(CapsuleTerrainCutout, (ProgressiveTerrainCutout), startCircle, endCircle, joiningRectangle)

 private:
  float thickness = 0;
};

// Cuts by name, for many that are alike. Nothing names one yet: each effect has its own.
struct BlastConfiguration {
  std::string id;
  Ref<TerrainCutout> maskingGraphicTemplate;
  Ref<Collider> blastShape;
  DESCRIBE(BlastConfiguration, (), id, maskingGraphicTemplate, blastShape)
};
class BlastConfigurationCollection : public Settings {
 public:
  std::vector<BlastConfiguration> configurations;
  DESCRIBE(BlastConfigurationCollection, (), configurations)
};

}  // namespace Talvero::Ottrel::Commons::inline Destruction
