#include "gameplay/Runtime/Blocks/fragments.h"

#include "commons/Runtime/Engine/message-bus.h"
#include "commons/Runtime/Feedback/feedback.h"
#include "commons/Runtime/Vfx/vfx.h"
#include "commons/names.h"
#include "engine/data/describe.h"
#include "engine/lists.h"
#include "engine/random.h"
#include "game-commons/Runtime/Blocks/block-settings.h"
#include "gameplay/Runtime/Blocks/room-blocks.h"
#include "gameplay/Runtime/Physics/captors.h"
#include "gameplay/announce.h"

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
  EffectName vfxKey;
  FeedbackName fragmentDestroyedFeedbackKey;
  AssetReference<Fragment> fragmentTemplate;
  std::vector<BlockFragmentationInfo> fragmentationInfo;

  const BlockFragmentationInfo* Find(const std::shared_ptr<Mesh>& blockMesh) const;
  DESCRIBE(BlockFragmentationSettings, (), fragmentPrewarmCount, vfxKey, fragmentDestroyedFeedbackKey, fragmentTemplate,
           fragmentationInfo)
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
  void OnDisplayed() override { pools->Warm(room->Blocks); }  // before anything can fall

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
  void OnDied(const FragmentDiedContext& death);

  Needs<BlockFragmentationSettings> settings;
  Needs<DeadFragments> dead;
  Needs<FragmentPools> pools;
  NeedsAll<IRigidbodyCaptor> captors;
  Needs<VfxPoolManager> vfxPools;
  Needs<IFeedbackController> feedback;
};

const BlockFragmentationInfo* BlockFragmentationSettings::Find(const std::shared_ptr<Mesh>& blockMesh) const {
  return blockMesh ? FindBy(&BlockFragmentationInfo::BlockMesh, blockMesh, fragmentationInfo) : nullptr;
}

// --- pools

Pool<Ref<Fragment>>& FragmentPools::PoolOf(const std::shared_ptr<Mesh>& piece) {
  const auto found = pools.find(piece.get());
  if (found != pools.end()) return found->second;
  if (!resting) resting = &CreateObject("DisabledFragments");

  const auto create = [piece, original = &settings->fragmentTemplate.Get()] {
    Fragment& fragment = Clone(*original);
    fragment.Shape()->mesh = piece;
    fragment.object->Get<PolygonCollider>()->SetPaths(piece->paths);
    return Ref(&fragment);
  };
  const auto take = [](Ref<Fragment>& fragment) {
    fragment->ResetDamage();
    fragment->ResetOutOfBounds();
    fragment->object->SetParent(nullptr);
    fragment->object->SetActive(true);
  };
  const auto release = [resting = resting](Ref<Fragment>& fragment) {
    const Ref<Body> body = fragment->object->Get<Body>();
    body->SetVelocity(Vec2(0));
    body->SetAngularVelocity(0);
    fragment->object->SetActive(false);
    fragment->object->SetParent(resting.TryGet());
  };
  return pools.try_emplace(piece.get(), Pool<Ref<Fragment>>({.create = create, .take = take, .release = release}))
      .first->second;
}

void FragmentPools::Warm(const std::vector<Ref<Block>>& blocks) {
  std::vector<std::pair<std::shared_ptr<Mesh>, int>> counts;
  int all = 0;
  for (const Ref<Block>& block : blocks) {
    const Ref<ShapeRenderer> shape = block ? block->Shape() : nullptr;
    const BlockFragmentationInfo* info = shape && block->shatters ? settings->Find(shape->mesh) : nullptr;
    if (!info) continue;
    for (const auto& piece : info->Fragments) {
      auto found = std::ranges::find_if(counts, [&](auto& count) { return count.first == piece; });
      if (found == counts.end()) found = counts.insert(counts.end(), {piece, 0});
      ++found->second;
      ++all;
    }
  }
  for (const auto& [piece, count] : counts) {
    const float share = static_cast<float>(settings->fragmentPrewarmCount) / static_cast<float>(all);
    PoolOf(piece).Warm(static_cast<size_t>(std::ceil(share * static_cast<float>(count))));
  }
}

Ref<Fragment> FragmentPools::Get(const std::shared_ptr<Mesh>& piece) { return PoolOf(piece).Take(); }

void FragmentPools::Return(const Ref<Fragment>& fragment) { PoolOf(fragment->Shape()->mesh).Release(fragment); }

void Fragment::OnCreated() {
  if (!meshRenderer) meshRenderer = object->GetInChildren<ShapeRenderer>();
  Breakable::OnCreated();
  Initialized = true;
}

void Fragment::OnDie(bool outOfBounds) {
  if (!object->ActiveSelf()) return;
  object->SetActive(false);
  MessageBus<FragmentDiedContext>::SendMessage(
      {.Fragment = this, .OutOfBounds = outOfBounds, .Position = object->Position()});
}

// --- shattering

FragmentBlockSystem::FragmentBlockSystem() {
  MessageBus<FragmentBlockContext>::RegisterListener(*this,
                                                     [this](const FragmentBlockContext& block) { Shatter(block); });
}

void FragmentBlockSystem::Shatter(const FragmentBlockContext& block) {
  const BlockFragmentationInfo* info = IsOrdinary(block.BlockMaterial) ? settings->Find(block.BlockMesh) : nullptr;
  if (!info) return;
  for (const auto& piece : info->Fragments) Place(*pools->Get(piece), block);
}

void FragmentBlockSystem::Place(Fragment& fragment, const FragmentBlockContext& block) {
  fragment.object->SetPosition(block.Position);
  fragment.object->SetRotation(block.Rotation);
  fragment.object->SetLocalScale(Vec3(block.Scale, 1));
  fragment.SetSplatter(block.Splatter, block.SplatterColor);

  const auto* physics = EntryFor(blockSettings->physicsSettings, block.BlockMaterial);
  const auto* looks = EntryFor(blockSettings->visualSettings, block.BlockMaterial);
  Body& body = *fragment.object->Get<Body>();
  body.SetMaterial(physics ? physics->PhysicsMaterial : nullptr);
  fragment.Shape()->surface = looks ? looks->RenderMaterial : nullptr;

  if (block.InheritVelocity) {
    body.SetVelocity(block.LinearVelocity);
    body.SetAngularVelocity(block.AngularVelocity);
  }
  if (block.ExplosiveForce > 0 || !block.InheritVelocity)
    body.Push(Random::InCircle() * block.ExplosiveForce, Force::Impulse);
}

// --- taking them back

RecycleFragmentsSystem::RecycleFragmentsSystem() {
  MessageBus<FragmentDiedContext>::RegisterListener(*this, [this](const FragmentDiedContext& death) { OnDied(death); });
}

// A tube or portal that holds the fragment must let go of it at once: the pool will hand it out again.
void RecycleFragmentsSystem::OnDied(const FragmentDiedContext& death) {
  for (const auto& captor : captors) captor->Forget(death.Fragment->GetBody());
  dead->Create(death);
}

void RecycleFragmentsSystem::FixedUpdate(float fixedDeltaTime) {
  for (const FragmentDiedContext& death : dead->Values()) {
    if (!death.OutOfBounds) {
      vfxPools->Show(settings->vfxKey, death.Position);
      feedback->PlayFeedback(settings->fragmentDestroyedFeedbackKey);
    }
    if (death.Fragment) pools->Return(death.Fragment);
  }
  dead->Clear();
}

REGISTER(Fragment)
REGISTER(BlockFragmentationInfo)
REGISTER(BlockFragmentationSettings)

ROOM_SYSTEMS(FragmentBlockSystem, RecycleFragmentsSystem)
ROOM_SERVICES(FragmentPools)
ROOM_QUEUE(DeadFragments, 32)

}  // namespace Talvero::Ottrel::Gameplay
