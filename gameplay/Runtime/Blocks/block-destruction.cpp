#include "gameplay/Runtime/Blocks/block-destruction.h"

#include "commons/Runtime/Engine/message-bus.h"
#include "commons/Runtime/Feedback/feedback.h"
#include "commons/Runtime/News/news.h"
#include "game-commons/Runtime/Blocks/block-settings.h"
#include "game-commons/Runtime/Rooms/room-stats.h"
#include "gameplay/Runtime/Blocks/block.h"
#include "gameplay/Runtime/Enemies/enemy.h"
#include "gameplay/Runtime/Explosions/explosions.h"
#include "gameplay/Runtime/Projectiles/guided-projectiles.h"
#include "gameplay/Runtime/Terrain/terrain.h"
#include "gameplay/Runtime/Turns/delayed-execution.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

// Lights a fuse, and some time later the block blows up.
class BlockExplosionExecutor final : public virtual Service {
 public:
  void Execute(Block& block, bool destructionOutOfBounds);  // removes the block in the end

 private:
  void PlaceFuse(Block& block) const;

  Needs<IExplosionExecutor> explosions;
  Needs<BlockSettings> settings;
  Needs<DelayedExecutionQueue> delayed;
};

// Lets off rockets, one after the other.
class BlockFireworksExecutor final : public virtual Service {
 public:
  void Execute(const Block& block);

 private:
  Needs<BlockSettings> settings;
};

class DestructionController final : public virtual Service {
 public:
  void OnDestruction(const ObjectDestroyedContext& destruction) {
    for (const auto& evaluator : evaluators)
      Log::Guarded("the worth of a destroyed thing", [&] { evaluator->Evaluate(destruction); });
  }

 private:
  NeedsAll<IDestructionEvaluator> evaluators;
};

class DestructionDispatcher final : public GameplaySystemBase {
 public:
  void Initialize() override;

 private:
  void OnDestroyed(const ObjectDestroyedContext& destruction);
  void TakeAway(Block& block, bool outOfBounds);

  Needs<VfxPoolManager> vfxPools;
  Needs<IFeedbackController> feedback;
  Needs<DestructionSettings> settings;
  Needs<BlockExplosionExecutor> explosive;
  Needs<BlockFireworksExecutor> fireworks;
  Needs<RoomStats> stats;
  Needs<DestructionController> controller;
  NeedsAll<IEnemyDeathListener> enemyDeathListeners;
  Needs<News> news;
};

// --- explosive blocks

void BlockExplosionExecutor::Execute(Block& block, bool destructionOutOfBounds) {
  PlaceFuse(block);
  // Something else may take the block away while the fuse burns; then there is nothing left to blow up.
  delayed->Create({.Delay = settings->explosiveBlockSettings.Delay,
                   .Action =
                       [explosions = explosions, settings = settings, block = Ref(&block), destructionOutOfBounds] {
                         if (!block) return;
                         explosions->Execute(settings->explodingBlockParameters, block->object->Position(), nullptr);
                         if (block) block->DestroyBlock(destructionOutOfBounds);
                       },
                   .Rigidbody = block.GetBody()});
}

void BlockExplosionExecutor::PlaceFuse(Block& block) const {
  const ExplosiveBlockSettings& explosive = settings->explosiveBlockSettings;
  const Ref<ShapeRenderer> shape = block.Shape();
  for (const ExplosionFuseSettings& fuse : explosive.FuseSettings) {
    if (!shape || fuse.Mesh != shape->mesh || !explosive.FuseTemplate.TryGet()) continue;
    Clone(*explosive.FuseTemplate, block.object).SetLocalPosition(fuse.PositionOffset);
    return;
  }
}

void BlockFireworksExecutor::Execute(const Block& block) {
  SpawnRockets(settings->fireworkBlockParameters, block.object->Position());
}

// --- everything that is destroyed

void DestructionDispatcher::Initialize() {
  MessageBus<ObjectDestroyedContext>::RegisterListener(
      *this, [this](const ObjectDestroyedContext& destruction) { OnDestroyed(destruction); });
}

void DestructionDispatcher::OnDestroyed(const ObjectDestroyedContext& destruction) {
  controller->OnDestruction(destruction);
  if (const Ref<Block> block = destruction.Subject->Get<Block>()) {
    ++stats->BlocksDestroyed[block->blockMaterial];
    TakeAway(*block, destruction.OutOfBounds);
  } else if (const Ref<Enemy> enemy = destruction.Subject->Get<Enemy>()) {
    for (const auto& listener : enemyDeathListeners)
      listener->OnEnemyDeath(enemy->type, destruction.OutOfBounds, enemy->object->Position(), enemy->Slime());
  }
}

void DestructionDispatcher::TakeAway(Block& block, bool outOfBounds) {
  vfxPools->Show(block.shatterVfx, block.object->Position());
  feedback->PlayFeedback(settings->blockDestroyedFeedbackKey);
  if (block.blockMaterial == BlockMaterial::Fireworks) fireworks->Execute(block);
  if (block.blockMaterial == BlockMaterial::Explosive)
    explosive->Execute(block, outOfBounds);
  else
    block.DestroyBlock(outOfBounds);
  news->Tell(BlockDestroyed{block.blockMaterial});
}

ROOM_SYSTEMS(DestructionDispatcher)
ROOM_SERVICES(DestructionController, BlockExplosionExecutor, BlockFireworksExecutor)

}  // namespace Talvero::Ottrel::Gameplay
