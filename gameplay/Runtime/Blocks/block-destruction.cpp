#include "gameplay/Runtime/Blocks/block-destruction.h"

#include "commons/Runtime/Engine/message-bus.h"
#include "commons/Runtime/Feedback/feedback.h"
#include "commons/Runtime/News/news.h"
#include "engine/drawing/particles.h"
#include "game-commons/Runtime/Blocks/block-settings.h"
#include "game-commons/Runtime/Quests/quest-message-bus.h"
#include "game-commons/Runtime/Rooms/room-stats.h"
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
  Needs<GuidedProjectileSpawns> rockets;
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
  Needs<QuestMessageBus> quests;
  Needs<RoomStats> stats;
  NeedsAll<IEnemyDeathListener> enemyDeathListeners;
  Needs<News> news;
};

class BlockMaterialSwapper final : public virtual Service, public IBlockMaterialSwapper {
 public:
  void Swap(Block& block, const BlockSwap& swap) override;

 private:
  Needs<BlockSettings> settings;
  Needs<VfxPoolManager> vfxPools;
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
  SpawnRockets(*rockets, settings->fireworkBlockParameters, block.object->Position());
}

// --- everything that is destroyed

void DestructionDispatcher::Initialize() {
  MessageBus<ObjectDestroyedContext>::RegisterListener(
      *this, [this](const ObjectDestroyedContext& destruction) { OnDestroyed(destruction); });
}

void DestructionDispatcher::OnDestroyed(const ObjectDestroyedContext& destruction) {
  if (const Ref<Block> block = destruction.Subject->Get<Block>()) {
    ++stats->BlocksDestroyed[block->blockMaterial];
    quests->SendProgress(QuestType::BreakBlocks, 1);
    TakeAway(*block, destruction.OutOfBounds);
  } else if (const Ref<Enemy> enemy = destruction.Subject->Get<Enemy>()) {
    for (const auto& listener : enemyDeathListeners)
      listener->OnEnemyDeath(enemy->type, destruction.OutOfBounds, enemy->object->Position());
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

// --- other materials

template <class TEntry>
static const TEntry& Needed(const std::vector<TEntry>& entries, BlockMaterial material) {
  if (const TEntry* entry = EntryFor(entries, material)) return *entry;
  throw std::out_of_range("The block settings lack a material");
}

void BlockMaterialSwapper::Swap(Block& block, const BlockSwap& swap) {
  const auto density = [&](const auto& entries, BlockMaterial material) {
    return Needed(entries, material).DensitySettings.DensityPerSquareMeter;
  };
  Body& body = *block.GetBody();
  if (swap.changeMass)
    body.SetMass(body.Mass() * density(settings->massDensitySettings, swap.toMaterial) /
                 density(settings->massDensitySettings, swap.fromMaterial));
  body.SetMaterial(Needed(settings->physicsSettings, swap.toMaterial).PhysicsMaterial);

  const FloatRange range = Needed(settings->hpDensitySettings, swap.toMaterial).DensitySettings.MinMaxRange;
  const float hp = block.hp * density(settings->hpDensitySettings, swap.toMaterial) /
                   density(settings->hpDensitySettings, swap.fromMaterial);
  block.SetHp(std::clamp(hp, range.Min, range.Max));
  block.blockMaterial = swap.toMaterial;

  const MaterialVisualSettings& looks = Needed(settings->visualSettings, swap.toMaterial);
  for (const Ref<ParticleSystem>& particles : block.object->GetAllInChildren<ParticleSystem>()) particles->Stop();
  vfxPools->Show(swap.typedEffectVfxKey.empty() ? looks.SpawnVfx : swap.typedEffectVfxKey, block.object->Position());

  const Ref<ShapeRenderer> shape = block.Shape();
  if (!shape) return;
  shape->surface = looks.RenderMaterial;
  if (!swap.checkForMeshReplacement) return;
  for (const BlockMeshReplacement& replacement : settings->meshReplacements) {
    if (replacement.BlockMaterial != swap.toMaterial || replacement.OriginalMesh != shape->mesh) continue;
    shape->mesh = replacement.ReplacementMesh;
    break;
  }
}

ROOM_SYSTEMS(DestructionDispatcher)
ROOM_SERVICES(BlockMaterialSwapper, BlockExplosionExecutor, BlockFireworksExecutor)

}  // namespace Talvero::Ottrel::Gameplay
