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
  ActiveGadgetSystem(std::shared_ptr<ActiveGadgetsQueue> active, std::shared_ptr<GadgetPool> pool,
                     std::shared_ptr<CasterCollisionQueue> collisions,
                     std::shared_ptr<DelayedAbilityTriggerQueue> triggers, std::shared_ptr<CasterDiscardQueue> discards)
      : active(std::move(active)),
        pool(std::move(pool)),
        collisions(std::move(collisions)),
        triggers(std::move(triggers)),
        discards(std::move(discards)) {}
  void OnGameplayStarted() override;
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  void TryFire(ActiveGadgetContext& gadget, float fastest);

  const std::shared_ptr<ActiveGadgetsQueue> active;
  const std::shared_ptr<GadgetPool> pool;
  const std::shared_ptr<CasterCollisionQueue> collisions;
  const std::shared_ptr<DelayedAbilityTriggerQueue> triggers;
  const std::shared_ptr<CasterDiscardQueue> discards;
};

class SpawnGadgetsApplier final : public SpawnPoolableObjectsApplier<SpawnGadgets> {
 public:
  SpawnGadgetsApplier(std::shared_ptr<IParameterProvider> parameters, std::shared_ptr<AbilitySpawns> spawns,
                      std::shared_ptr<IgnoreCasterCollisions> ignoredByCasters, std::shared_ptr<GadgetPool> pool,
                      std::shared_ptr<ActiveGadgetsQueue> active, std::shared_ptr<DelayedAbilityTriggerQueue> triggers)
      : SpawnPoolableObjectsApplier(std::move(parameters), std::move(spawns), std::move(ignoredByCasters)),
        pool(std::move(pool)),
        active(std::move(active)),
        triggers(std::move(triggers)) {}

 protected:
  Ref<Body> Spawn(const SpawnGadgets& effect, const Caster& caster, Vec2 place) override;

 private:
  const std::shared_ptr<GadgetPool> pool;
  const std::shared_ptr<ActiveGadgetsQueue> active;
  const std::shared_ptr<DelayedAbilityTriggerQueue> triggers;
};

// They go where their hero goes, as long as the ability lasts.
class AttachSpawnedApplier final : public EffectApplierBase<AttachSpawned> {
 public:
  AttachSpawnedApplier(std::shared_ptr<IParameterProvider> parameters, std::shared_ptr<AbilitySpawns> spawns,
                       std::shared_ptr<TemporaryJoints> joints)
      : EffectApplierBase(std::move(parameters)), spawns(std::move(spawns)), joints(std::move(joints)) {}

 protected:
  void ApplyInternal(const AttachSpawned& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override;

 private:
  const std::shared_ptr<AbilitySpawns> spawns;
  const std::shared_ptr<TemporaryJoints> joints;
};

}  // namespace Talvero::Ottrel::Gameplay
