// What happens when something in the room is destroyed, and blocks that do more than break.
#pragma once

#include "game-commons/Runtime/Rooms/room-stats.h"
#include "gameplay/Runtime/Analytics/gameplay-analytics.h"
#include "gameplay/Runtime/Blocks/fragments.h"
#include "gameplay/Runtime/Explosions/explosions.h"
#include "gameplay/Runtime/Physics/damage.h"
#include "gameplay/Runtime/Projectiles/guided-projectiles.h"
#include "gameplay/Runtime/Terrain/terrain.h"
#include "gameplay/Runtime/Turns/delayed-execution.h"

namespace Talvero::Ottrel::Gameplay {

struct IBlockExplosionExecutor {
  virtual void Execute(Block& block, bool destructionOutOfBounds) = 0;  // removes the block in the end
};
struct IBlockFireworksExecutor {
  virtual void Execute(const Block& block) = 0;
};

// Lights a fuse, and some time later the block blows up.
class BlockExplosionExecutor final : public virtual Service, public IBlockExplosionExecutor {
 public:
  void Execute(Block& block, bool destructionOutOfBounds) override;

 private:
  void PlaceFuse(Block& block) const;

  Needs<IExplosionExecutor> explosions;
  Needs<BlockSettings> settings;
  Needs<DelayedExecutionQueue> delayed;
};

// Lets off rockets, one after the other.
class BlockFireworksExecutor final : public virtual Service, public IBlockFireworksExecutor {
 public:
  void Execute(const Block& block) override;

 private:
  Needs<BlockSettings> settings;
  Needs<GuidedProjectileSpawns> rockets;
};

class DestructionDispatcher final : public virtual Service, public IInitializable {
 public:
  void Initialize() override;

 private:
  void OnDestroyed(const ObjectDestroyedContext& destruction);
  void TakeAway(Block& block, bool outOfBounds);

  Needs<IVfxPoolManager> vfxPools;
  Needs<IFeedbackController> feedback;
  Needs<DestructionSettings> settings;
  Needs<IBlockExplosionExecutor> explosive;
  Needs<IBlockFireworksExecutor> fireworks;
  Needs<RoomStats> stats;
  Needs<IDestructionController> destructionController;
  Needs<IGameplayAnalyticsCollector> analytics;
};

// Turns a block into another material.
struct BlockSwap {
  BlockMaterial fromMaterial, toMaterial;
  bool changeMass = true, checkForMeshReplacement = false;
  std::string typedEffectVfxKey = {};  // empty: that of the new material
};
struct IBlockMaterialSwapper {
  virtual void Swap(Block& block, const BlockSwap& swap) = 0;
};
class BlockMaterialSwapper final : public virtual Service, public IBlockMaterialSwapper {
 public:
  void Swap(Block& block, const BlockSwap& swap) override;

 private:
  Needs<BlockSettings> settings;
  Needs<IVfxPoolManager> vfxPools;
};

}  // namespace Talvero::Ottrel::Gameplay
