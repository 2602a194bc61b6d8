// The pieces that blocks break into: bodies from pools, one pool for each shape of a piece.
#pragma once

#include <map>

#include "commons/Runtime/Feedback/feedback.h"
#include "commons/Runtime/Gameplay/gameplay-systems.h"
#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "commons/Runtime/Vfx/vfx.h"
#include "engine/pool.h"
#include "game-commons/Runtime/Blocks/block-settings.h"
#include "gameplay/Runtime/Blocks/block.h"

namespace Talvero::Ottrel::Gameplay {

// The pieces of one shape of blocks, as they lie in the whole one.
struct BlockFragmentationInfo {
  std::shared_ptr<Mesh> BlockMesh;
  std::vector<std::shared_ptr<Mesh>> Fragments;
  DESCRIBE(BlockFragmentationInfo, (), BlockMesh, Fragments)
};

class BlockFragmentationSettings : public Settings {
 public:
  int fragmentPrewarmCount = 5;  // for the whole room
  std::string vfxKey, fragmentDestroyedFeedbackKey;
  AssetReference<Fragment> fragmentTemplate;
  std::vector<BlockFragmentationInfo> fragmentationInfo;

  const BlockFragmentationInfo* Find(const std::shared_ptr<Mesh>& blockMesh) const;
  DESCRIBE(BlockFragmentationSettings, (), fragmentPrewarmCount, vfxKey, fragmentDestroyedFeedbackKey, fragmentTemplate,
           fragmentationInfo)
};

// The blocks that stand in the room.
struct RoomBlockContext {
  std::vector<Ref<Block>> Blocks;
  int MovingBlocks = 0;
};

class BlockTrackingSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override;

 private:
  Needs<RoomBlockContext> room;
};

class FragmentPools final : public virtual Service {
 public:
  void Warm(const std::vector<Ref<Block>>& blocks);  // as many of each as these blocks are likely to need
  Ref<Fragment> Get(const std::shared_ptr<Mesh>& piece);
  void Return(const Ref<Fragment>& fragment);

 private:
  Pool<Ref<Fragment>>& PoolOf(const std::shared_ptr<Mesh>& piece);

  Needs<BlockFragmentationSettings> settings;
  std::map<const Mesh*, Pool<Ref<Fragment>>> pools;
  Ref<SceneObject> resting;  // holds those that wait
};

class FragmentBlockSystem final : public GameplaySystemBase {
 public:
  FragmentBlockSystem();
  void OnGameplayStarted() override { pools->Warm(room->Blocks); }

 private:
  void Shatter(const FragmentBlockContext& block);
  void Place(Fragment& fragment, const FragmentBlockContext& block);

  Needs<BlockFragmentationSettings> settings;
  Needs<BlockSettings> blockSettings;
  Needs<FragmentPools> pools;
  Needs<RoomBlockContext> room;
};

using DeadFragments = ValueContextCollectionBase<FragmentDiedContext>;

// Takes back fragments that died since the last physics step.
class RecycleFragmentsSystem final : public GameplaySystemBase {
 public:
  RecycleFragmentsSystem();
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  Needs<BlockFragmentationSettings> settings;
  Needs<DeadFragments> dead;
  Needs<FragmentPools> pools;
  Needs<IVfxPoolManager> vfxPools;
  Needs<IFeedbackController> feedback;
};

}  // namespace Talvero::Ottrel::Gameplay
