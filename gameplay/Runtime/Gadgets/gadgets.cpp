#include "gameplay/Runtime/Gadgets/gadgets.h"

#include "engine/lists.h"
#include "game-commons/Runtime/Effects/body-effects.h"
#include "game-commons/Runtime/Effects/spawning-effects.h"
#include "game-commons/Runtime/Pools/deck-templates.h"
#include "gameplay/Runtime/Characters/caster-discards.h"
#include "gameplay/Runtime/Characters/in-flight.h"
#include "gameplay/Runtime/Effects/spawning-appliers.h"
#include "gameplay/Runtime/Effects/target-appliers.h"
#include "gameplay/Runtime/Projectiles/projectiles.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

class ActiveGadgetSystem final : public GameplaySystemBase {
 public:
  GameplayTaskPtr OnDisplay() override;
  void OnGameplayStarted() override;
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  void PrepareWhatTheyThrow(std::vector<const Gadget*> gadgets);
  void TryFire(ActiveGadgetContext& gadget, float fastest);

  Needs<ActiveGadgetsQueue> active;
  Needs<GadgetPool> pool;
  Needs<ProjectilePool> projectiles;
  NeedsAll<IPoolableTemplateProvider<Gadget>> ofHeroes;
  Needs<CasterCollisionQueue> collisions;
  Needs<DelayedAbilityTriggerQueue> triggers;
  Needs<CasterDiscardQueue> discards;
};

// Made by an ability since the last physics step.
using AbilityGadgetSpawns = ReferenceContextCollectionBase<Ref<Gadget>>;

// Some fire as soon as they are there.
class SpawnedGadgetsActivator final : public GameplaySystemBase {
 public:
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  Needs<AbilityGadgetSpawns> spawned;
  Needs<DelayedAbilityTriggerQueue> triggers;
};

class DeckGadgetTemplateProvider final : public DeckPoolableTemplateProvider<Gadget> {
 protected:
  std::vector<Gadget*> TemplatesIn(const EffectConfigurationBase& effect) const override;
};

class SpawnGadgetsApplier final : public SpawnPoolableObjectsApplier<SpawnGadgets> {
 protected:
  Ref<Body> Spawn(const SpawnGadgets& effect, const Caster& caster, Vec2 place) override;

 private:
  Needs<GadgetPool> pool;
  Needs<ActiveGadgetsQueue> active;
  Needs<AbilityGadgetSpawns> spawned;
};

// They go where their hero goes, as long as the ability lasts.
class AttachSpawnedApplier final : public EffectApplierBase<AttachSpawned> {
 protected:
  void ApplyInternal(const AttachSpawned& effect, AbilityExecutionContext& ability, AbilityLifecycle phase) override;

 private:
  Needs<AbilitySpawns> spawns;
  Needs<TemporaryJoints> joints;
};

static Gadget* GadgetThrownBy(const EffectConfigurationBase& effect) {
  const auto* wave = dynamic_cast<const SpawnGadgets*>(&effect);
  return wave ? &Assets::Component<Gadget>(wave->templateAddress.baseValue.address) : nullptr;
}

std::vector<Gadget*> DeckGadgetTemplateProvider::TemplatesIn(const EffectConfigurationBase& effect) const {
  Gadget* const thrown = GadgetThrownBy(effect);
  return thrown ? std::vector{thrown} : std::vector<Gadget*>();
}

// Its effects are copied: the ability may outlast it.
static DelayedSkillTriggerContext TriggerOf(Gadget& gadget, float delay) {
  return {.Caster = &gadget,
          .Duration = gadget.abilityEffects.duration.baseValue,
          .Effects = std::make_shared<const std::vector<AbilityEffect>>(gadget.abilityEffects.effects),
          .Delay = delay};
}

// --- in the room

GameplayTaskPtr ActiveGadgetSystem::OnDisplay() {
  std::vector<const Gadget*> gadgets;
  for (const Ref<Gadget>& placed : FindAll<Gadget>()) gadgets.push_back(placed.TryGet());
  for (const auto& provider : ofHeroes)
    for (const Gadget* thrown : provider->GetTemplates()) gadgets.push_back(thrown);
  PrepareWhatTheyThrow(std::move(gadgets));
  return nullptr;
}

// Also what that throws, and so on: made only when they fire, it would hold up a frame.
void ActiveGadgetSystem::PrepareWhatTheyThrow(std::vector<const Gadget*> gadgets) {
  for (size_t i = 0; i < gadgets.size(); ++i)
    for (const AbilityEffect& entry : gadgets[i]->abilityEffects.effects) {
      if (const auto* volley = dynamic_cast<const SpawnProjectiles*>(entry.effect.get()))
        projectiles->Prepare(Assets::Component<Projectile>(volley->templateAddress.baseValue.address));
      Gadget* const thrown = GadgetThrownBy(*entry.effect);
      if (!thrown || IsIn(thrown, gadgets)) continue;
      pool->Prepare(*thrown);
      gadgets.push_back(thrown);
    }
}

void ActiveGadgetSystem::OnGameplayStarted() {
  for (const Ref<Gadget>& placed : FindAll<Gadget>()) {
    if (active->Any([&](const ActiveGadgetContext& known) { return known.Gadget == placed; })) continue;
    pool->Adopt(placed);
    active->Create({.Gadget = placed});
  }
}

void ActiveGadgetSystem::FixedUpdate(float fixedDeltaTime) {
  for (ActiveGadgetContext& context : active->Values()) {
    if (!context.Gadget || !context.Gadget->object->ActiveSelf()) {  // it is gone, or back in its pool
      active->SafeRemove(context);
      continue;
    }
    context.RemainingCooldown -= fixedDeltaTime;
    const float fastest = TakeContacts(*collisions, *context.Gadget);
    if (fastest >= 0) TryFire(context, fastest);
    if (!context.Gadget->HasEnteredKillZone) continue;
    discards->CreateOnce({.Caster = context.Gadget, .Reason = CasterDiscardReason::KillZone, .DiscardDelay = 0});
    active->SafeRemove(context);
  }
}

void ActiveGadgetSystem::TryFire(ActiveGadgetContext& context, float fastest) {
  Gadget& gadget = *context.Gadget;
  const auto* onImpact = gadget.abilityEffects.Find<ActivationOnImpact>();
  if (!onImpact || fastest < onImpact->relativeVelocityCutoff || context.RemainingCooldown > 0 ||
      context.SkillActivationCount >= gadget.abilityEffects.maxCharges.baseValue)
    return;
  triggers->Create(TriggerOf(gadget, onImpact->Delay.baseValue));
  ++context.SkillActivationCount;
  context.RemainingCooldown = gadget.cooldown;
}

// --- thrown by heroes

void SpawnedGadgetsActivator::FixedUpdate(float fixedDeltaTime) {
  for (const Ref<Gadget>& gadget : spawned->Values())
    if (const auto* onSpawn = gadget->abilityEffects.Find<ActivationOnSpawn>())
      triggers->Create(TriggerOf(*gadget, onSpawn->Delay.baseValue));
  spawned->Clear();
}

Ref<Body> SpawnGadgetsApplier::Spawn(const SpawnGadgets& effect, const Caster& caster, Vec2 place) {
  const Ref<Gadget> gadget = pool->GetByAddress(parameters->Get(caster.id, effect.templateAddress).address);
  gadget->object->SetPosition(Vec3(place, 0));
  gadget->object->SetRotation(0);
  active->Create({.Gadget = gadget});
  spawned->Create(gadget);
  return gadget->characterRigidbody;
}

void Plinky::OnContactBegin(const Contact& contact) {
  Gadget::OnContactBegin(contact);
  if (hitAnimator) hitAnimator->Play("BumperHit");
}

void AttachSpawnedApplier::ApplyInternal(const AttachSpawned& effect, AbilityExecutionContext& ability,
                                         AbilityLifecycle phase) {
  if (phase != AbilityLifecycle::Activation || !ability.AbilityCastingContext.CasterBody) return;
  for (const AbilitySpawnedObject& spawned : spawns->Values())
    if (spawned.SourceAbility == ability.Serial && spawned.SpawnedBody->object->Get<Gadget>())
      joints->Tie(ability, spawned.SpawnedBody);
}

REGISTER(Gadget)
REGISTER(Plinky)

ROOM_SYSTEMS(ActiveGadgetSystem, SpawnedGadgetsActivator)
ROOM_SERVICES(DeckGadgetTemplateProvider, GadgetPool, SpawnGadgetsApplier, AttachSpawnedApplier)
ROOM_QUEUE(ActiveGadgetsQueue, 32)
ROOM_QUEUE(AbilityGadgetSpawns, 6)

}  // namespace Talvero::Ottrel::Gameplay
