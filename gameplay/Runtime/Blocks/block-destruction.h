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
  BlockExplosionExecutor(std::shared_ptr<IExplosionExecutor> explosions, std::shared_ptr<BlockSettings> settings,
                         std::shared_ptr<DelayedExecutionQueue> delayed)
      : explosions(std::move(explosions)), settings(std::move(settings)), delayed(std::move(delayed)) {}
  void Execute(Block& block, bool destructionOutOfBounds) override;

 private:
  void PlaceFuse(Block& block) const;

  const std::shared_ptr<IExplosionExecutor> explosions;
  const std::shared_ptr<BlockSettings> settings;
  const std::shared_ptr<DelayedExecutionQueue> delayed;
};

// Lets off rockets, one after the other.
class BlockFireworksExecutor final : public virtual Service, public IBlockFireworksExecutor {
 public:
  BlockFireworksExecutor(std::shared_ptr<BlockSettings> settings, std::shared_ptr<GuidedProjectileSpawns> rockets)
      : settings(std::move(settings)), rockets(std::move(rockets)) {}
  void Execute(const Block& block) override;

 private:
  const std::shared_ptr<BlockSettings> settings;
  const std::shared_ptr<GuidedProjectileSpawns> rockets;
};

class DestructionDispatcher final : public virtual Service, public IInitializable {
 public:
  DestructionDispatcher(std::shared_ptr<IVfxPoolManager> vfxPools, std::shared_ptr<IFeedbackController> feedback,
                        std::shared_ptr<DestructionSettings> settings,
                        std::shared_ptr<IBlockExplosionExecutor> explosive,
                        std::shared_ptr<IBlockFireworksExecutor> fireworks, std::shared_ptr<RoomStats> stats,
                        std::shared_ptr<IDestructionController> destructionController,
                        std::shared_ptr<IGameplayAnalyticsCollector> analytics);
  void Initialize() override;

 private:
  void OnDestroyed(const ObjectDestroyedContext& destruction);
  void TakeAway(Block& block, bool outOfBounds);

  const std::shared_ptr<IVfxPoolManager> vfxPools;
  const std::shared_ptr<IFeedbackController> feedback;
  const std::shared_ptr<DestructionSettings> settings;
  const std::shared_ptr<IBlockExplosionExecutor> explosive;
  const std::shared_ptr<IBlockFireworksExecutor> fireworks;
  const std::shared_ptr<RoomStats> stats;
  const std::shared_ptr<IDestructionController> destructionController;
  const std::shared_ptr<IGameplayAnalyticsCollector> analytics;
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
  BlockMaterialSwapper(std::shared_ptr<BlockSettings> settings, std::shared_ptr<IVfxPoolManager> vfxPools)
      : settings(std::move(settings)), vfxPools(std::move(vfxPools)) {}
  void Swap(Block& block, const BlockSwap& swap) override;

 private:
  const std::shared_ptr<BlockSettings> settings;
  const std::shared_ptr<IVfxPoolManager> vfxPools;
};

}  // namespace Talvero::Ottrel::Gameplay
