// The pieces that blocks break into: bodies from pools, one pool for each shape of a piece. A block that shatters asks
// for them.
#pragma once

#include "gameplay/Runtime/Blocks/block.h"

namespace Talvero::Ottrel::Gameplay {

struct FragmentBlockContext {
  std::shared_ptr<Mesh> BlockMesh;
  Commons::BlockMaterial BlockMaterial = Commons::BlockMaterial::Wood;
  Vec3 Position{0};
  float Rotation = 0;
  Vec2 Scale{1};
  bool InheritVelocity = false;
  Vec2 LinearVelocity{0};
  float AngularVelocity = 0;  // degrees a second
  float ExplosiveForce = 0;
  float Splatter = 0;
  Color SplatterColor;
};

// A piece of a block. The pool gives it its shape.
class Fragment : public Breakable {
 public:
  Ref<ShapeRenderer> Shape() const { return As<ShapeRenderer>(meshRenderer); }
  void OnCreated() override;
  DESCRIBE(Fragment, (Breakable))

 protected:
  void OnDie(bool outOfBounds) override;
};

struct FragmentDiedContext {
  Ref<Gameplay::Fragment> Fragment;
  bool OutOfBounds = false;
  Vec3 Position{0};
  int Key = 0;
};

}  // namespace Talvero::Ottrel::Gameplay
