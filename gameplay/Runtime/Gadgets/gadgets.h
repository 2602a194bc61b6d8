// Gadgets: bodies with an ability of their own, which stand in the room or are thrown into it by heroes. They fire when
// something hits them hard enough, a few times, or as soon as they are there.
#pragma once

#include "gameplay/Runtime/Bodies/bodies.h"
#include "gameplay/Runtime/Effects/spawning-appliers.h"
#include "gameplay/Runtime/Effects/target-appliers.h"

namespace Talvero::Ottrel::Gameplay {

class DeckGadgetTemplateProvider final : public DeckPoolableTemplateProvider<Gadget> {
 public:
  using DeckPoolableTemplateProvider::DeckPoolableTemplateProvider;

 protected:
  std::vector<std::string> AddressesIn(const EffectConfigurationBase& effect) const override;
};
class GadgetPool final : public PoolableTemplatePool<Gadget> {
 public:
  using PoolableTemplatePool::PoolableTemplatePool;
};

struct ActiveGadgetContext {
  Ref<Gameplay::Gadget> Gadget;
  int SkillActivationCount = 0;
  float RemainingCooldown = 0;  // seconds
};
using ActiveGadgetsQueue = ReferenceContextCollectionBase<ActiveGadgetContext>;

class ActiveGadgetSystem final : public GameplaySystemBase {
 public:
  void OnGameplayStarted() override;
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  void TryFire(ActiveGadgetContext& gadget, float fastest);

  Needs<ActiveGadgetsQueue> active;
  Needs<GadgetPool> pool;
  Needs<CasterCollisionQueue> collisions;
  Needs<DelayedAbilityTriggerQueue> triggers;
  Needs<CasterDiscardQueue> discards;
};

class SpawnGadgetsApplier final : public SpawnPoolableObjectsApplier<SpawnGadgets> {
 protected:
  Ref<Body> Spawn(const SpawnGadgets& effect, const Caster& caster, Vec2 place) override;

 private:
  Needs<GadgetPool> pool;
  Needs<ActiveGadgetsQueue> active;
  Needs<DelayedAbilityTriggerQueue> triggers;
};

// They go where their hero goes, as long as the ability lasts.
class AttachSpawnedApplier final : public EffectApplierBase<AttachSpawned> {
 protected:
  void ApplyInternal(const AttachSpawned& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override;

 private:
  Needs<AbilitySpawns> spawns;
  Needs<TemporaryJoints> joints;
};

}  // namespace Talvero::Ottrel::Gameplay
