// What towers are built of.
//
// A block that dies says so once; the destruction dispatcher (block-destruction.h) shows it and takes it away. One that
// shatters asks for fragments of its shape (fragments.h).
#pragma once

#include "commons/names.h"
#include "game-commons/Runtime/Blocks/block-material.h"
#include "game-commons/Runtime/Blocks/block.h"
#include "gameplay/Runtime/Physics/damageable.h"

namespace Talvero::Ottrel::Gameplay {

class Block : public Breakable, public IBlock {
 public:
  BlockMaterial blockMaterial = BlockMaterial::Wood;
  bool shatters = true;  // false: it disappears in one piece, and shows no damage before
  EffectName shatterVfx;
  float fragmentExplosiveForce = 10;
  bool canBeMadeExplosive = true, doesNotGrantScore = false;

  Ref<ShapeRenderer> Shape() const { return As<ShapeRenderer>(meshRenderer); }
  using Breakable::SetHp;

  void Initialize() override { Initialized = true; }
  void DestroyBlock(bool outOfBounds);
  void Shatter(bool inheritVelocity);  // once

  void OnCreated() override;
  DESCRIBE(Block, (Breakable), blockMaterial, shatters, shatterVfx, fragmentExplosiveForce, canBeMadeExplosive,
           doesNotGrantScore)

 protected:
  void OnDamageTaken() override;
  void OnDie(bool outOfBounds) override;

 private:
  bool shattered = false, destroyed = false;
};

float GetArea(const Block& block);  // of its shape, in square metres

}  // namespace Talvero::Ottrel::Gameplay
