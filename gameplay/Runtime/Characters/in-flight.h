// A thrown hero from the moment it is in play until it is back in its pool: what it hits, when its ability fires, and
// when it leaves.
//
// It is in flight until its first real contact, a kill zone or its last tap; then it waits to be discarded until it has
// come to rest, and is taken away.
#pragma once

#include "commons/Runtime/Feedback/feedback.h"
#include "game-commons/Runtime/Parameters/operations.h"
#include "gameplay/Runtime/Abilities/abilities.h"
#include "gameplay/Runtime/Analytics/gameplay-analytics.h"
#include "gameplay/Runtime/Turns/gameplay-events.h"
#include "gameplay/Runtime/UI/hud.h"
#include "gameplay/Runtime/Vfx/radial-vfx.h"

namespace Talvero::Ottrel::Gameplay {

using CasterCollisionQueue = ValueContextCollectionBase<CollisionContext>;
float TakeContacts(CasterCollisionQueue& collisions, const Caster& caster);  // fastest one's speed, squared; -1: none

struct InFlightCharacterContext {
  Ref<Gameplay::Character> Character;
  float FireTime = 0;            // game time of the throw
  bool SkillActivated = false;   // asked to fire its ability
  int SkillActivationCount = 0;  // how often it has
};
using InFlightCharacterQueue = ReferenceContextCollectionBase<InFlightCharacterContext>;

// An ability that an impact has set off, and that waits a moment.
struct DelayedSkillTriggerContext {
  Ref<Gameplay::Caster> Caster;
  float Duration = 0;
  AbilityEffectList Effects;
  float ElapsedTime = 0, Delay = 0;
};
using DelayedAbilityTriggerQueue = ReferenceContextCollectionBase<DelayedSkillTriggerContext>;

enum class CasterDiscardReason { KillZone, Ability, Delayed };
struct CasterDiscardContext {
  Ref<Gameplay::Caster> Caster;
  CasterDiscardReason Reason = CasterDiscardReason::Delayed;
  float DiscardDelay = 2;  // seconds at rest
  float InactiveTime = 0;
};
using CasterDiscardQueue = ReferenceContextCollectionBase<CasterDiscardContext>;

struct CasterRemovalAnimationContext {
  Ref<Gameplay::Caster> Caster;
  float RemainingTime = 0;
};
using CasterRemovalAnimationQueue = ReferenceContextCollectionBase<CasterRemovalAnimationContext>;

// For a while, a caster doesn't count as having hit something: what it has just made.
struct IgnoreCasterCollision {
  Ref<Gameplay::Caster> Caster;
  Ref<::Engine::Collider> Collider;
  float RemainingTime = 0;
};
using IgnoreCasterCollisions = ReferenceContextCollectionBase<IgnoreCasterCollision>;

class IgnoreCasterCollisionsSystem final : public GameplaySystemBase {
 public:
  explicit IgnoreCasterCollisionsSystem(std::shared_ptr<IgnoreCasterCollisions> ignored)
      : ignored(std::move(ignored)) {}
  void Update(float deltaTime) override;

 private:
  const std::shared_ptr<IgnoreCasterCollisions> ignored;
};

// On things that a hero may touch in passing: its flight goes on.
class DoesNotDisableCaster : public Component {
 public:
  DESCRIBE(DoesNotDisableCaster, (Component))
};

struct ICasterCollisionReceiver {
  virtual void ReceiveCollision(const CollisionContext& collision) = 0;  // every one, whether it counts or not
};
struct ICasterDiscardListener {
  virtual void OnCasterDiscarded(const Caster& caster) = 0;
};
struct ICharacterActivationListener {
  virtual void OnCharacterActivated(const Character& character, Vec3 position) = 0;
};

// Gathers what casters touch in the physics steps for the next frame.
class CharacterCollisionMessageCollector final : public virtual Service, public IInitializable {
 public:
  CharacterCollisionMessageCollector(std::shared_ptr<CasterCollisionQueue> collisions,
                                     std::shared_ptr<IVfxPoolManager> vfxPools, std::shared_ptr<VfxSettings> settings,
                                     std::vector<std::shared_ptr<ICasterCollisionReceiver>> receivers,
                                     std::shared_ptr<IgnoreCasterCollisions> ignored)
      : collisions(std::move(collisions)),
        vfxPools(std::move(vfxPools)),
        settings(std::move(settings)),
        receivers(std::move(receivers)),
        ignored(std::move(ignored)) {}
  void Initialize() override;

 private:
  void OnCollision(const CollisionContext& collision);
  bool Counts(const CollisionContext& collision) const;

  const std::shared_ptr<CasterCollisionQueue> collisions;
  const std::shared_ptr<IVfxPoolManager> vfxPools;
  const std::shared_ptr<VfxSettings> settings;
  const std::vector<std::shared_ptr<ICasterCollisionReceiver>> receivers;
  const std::shared_ptr<IgnoreCasterCollisions> ignored;
};

class InFlightCharacterSystem final : public GameplaySystemBase {
 public:
  InFlightCharacterSystem(
      std::shared_ptr<InFlightCharacterQueue> inFlight, std::shared_ptr<CasterCollisionQueue> collisions,
      std::shared_ptr<DelayedAbilityTriggerQueue> delayedTriggers, std::shared_ptr<CasterDiscardQueue> discards,
      std::shared_ptr<AbilityActivationQueue> activations, std::shared_ptr<AbilityExecutionQueue> executions,
      std::shared_ptr<AbilityDeactivationQueue> deactivations, std::shared_ptr<ICharacterCollection> characters,
      std::shared_ptr<IParameterProvider> parameters, std::vector<std::shared_ptr<ICharacterAbilityDisabler>> disablers,
      std::vector<std::shared_ptr<ICharacterActivationListener>> activationListeners,
      std::shared_ptr<HudVisibilityContext> hud, std::shared_ptr<IDiscardRequester> discardRequester,
      std::shared_ptr<IGameplayAnalyticsCollector> analytics);
  void Update(float deltaTime) override;

 private:
  void Land(InFlightCharacterContext& flight, const Ability& ability, float fastest);
  void FireOnTap(InFlightCharacterContext& flight, const Ability& ability);
  void RequestDiscard();
  void QueueForDiscard(InFlightCharacterContext& flight, bool instant);
  bool RemovesItself(const Character& hero, const Ability& ability) const;
  void TellActivated(const Character& hero);

  const std::shared_ptr<InFlightCharacterQueue> inFlight;
  const std::shared_ptr<CasterCollisionQueue> collisions;
  const std::shared_ptr<DelayedAbilityTriggerQueue> delayedTriggers;
  const std::shared_ptr<CasterDiscardQueue> discards;
  const std::shared_ptr<AbilityActivationQueue> activations;
  const std::shared_ptr<AbilityExecutionQueue> executions;
  const std::shared_ptr<AbilityDeactivationQueue> deactivations;
  const std::shared_ptr<ICharacterCollection> characters;
  const std::shared_ptr<IParameterProvider> parameters;
  const std::vector<std::shared_ptr<ICharacterAbilityDisabler>> disablers;
  const std::vector<std::shared_ptr<ICharacterActivationListener>> activationListeners;
  const std::shared_ptr<HudVisibilityContext> hud;
  const std::shared_ptr<IDiscardRequester> discardRequester;
  const std::shared_ptr<IGameplayAnalyticsCollector> analytics;
};

class DelayedAbilityActivationSystem final : public GameplaySystemBase {
 public:
  DelayedAbilityActivationSystem(std::shared_ptr<DelayedAbilityTriggerQueue> triggers,
                                 std::shared_ptr<AbilityExecutionQueue> executions,
                                 std::vector<std::shared_ptr<ICharacterAbilityDisabler>> disablers)
      : triggers(std::move(triggers)), executions(std::move(executions)), disablers(std::move(disablers)) {}
  void Update(float deltaTime) override;

 private:
  const std::shared_ptr<DelayedAbilityTriggerQueue> triggers;
  const std::shared_ptr<AbilityExecutionQueue> executions;
  const std::vector<std::shared_ptr<ICharacterAbilityDisabler>> disablers;
};

class CasterDiscardSystem final : public GameplaySystemBase {
 public:
  CasterDiscardSystem(std::shared_ptr<CasterDiscardQueue> discards, std::shared_ptr<InFlightCharacterQueue> inFlight,
                      std::shared_ptr<CasterCollisionQueue> collisions,
                      std::shared_ptr<AbilityActivationQueue> activations,
                      std::shared_ptr<AbilityExecutionQueue> executions,
                      std::shared_ptr<DelayedAbilityTriggerQueue> delayedTriggers,
                      std::shared_ptr<CasterRemovalAnimationQueue> removals,
                      std::vector<std::shared_ptr<ICasterDiscardListener>> listeners)
      : discards(std::move(discards)),
        inFlight(std::move(inFlight)),
        collisions(std::move(collisions)),
        activations(std::move(activations)),
        executions(std::move(executions)),
        delayedTriggers(std::move(delayedTriggers)),
        removals(std::move(removals)),
        listeners(std::move(listeners)) {}
  void Update(float deltaTime) override;

 private:
  bool IsBusy(const Caster& caster) const;
  void Discard(Caster& caster);

  const std::shared_ptr<CasterDiscardQueue> discards;
  const std::shared_ptr<InFlightCharacterQueue> inFlight;
  const std::shared_ptr<CasterCollisionQueue> collisions;
  const std::shared_ptr<AbilityActivationQueue> activations;
  const std::shared_ptr<AbilityExecutionQueue> executions;
  const std::shared_ptr<DelayedAbilityTriggerQueue> delayedTriggers;
  const std::shared_ptr<CasterRemovalAnimationQueue> removals;
  const std::vector<std::shared_ptr<ICasterDiscardListener>> listeners;
};

// Takes casters away when their removal has been seen.
class CasterRemovalAnimationSystem final : public GameplaySystemBase {
 public:
  CasterRemovalAnimationSystem(std::shared_ptr<CasterRemovalAnimationQueue> removals,
                               std::shared_ptr<CasterCollisionQueue> collisions,
                               std::vector<std::shared_ptr<IGamePool>> pools,
                               std::shared_ptr<ICharacterCollection> characters,
                               std::shared_ptr<IVfxPoolManager> vfxPools, std::shared_ptr<IFeedbackController> feedback)
      : removals(std::move(removals)),
        collisions(std::move(collisions)),
        pools(std::move(pools)),
        characters(std::move(characters)),
        vfxPools(std::move(vfxPools)),
        feedback(std::move(feedback)) {}
  void Update(float deltaTime) override;

 private:
  void Remove(Caster& caster);

  const std::shared_ptr<CasterRemovalAnimationQueue> removals;
  const std::shared_ptr<CasterCollisionQueue> collisions;
  const std::vector<std::shared_ptr<IGamePool>> pools;
  const std::shared_ptr<ICharacterCollection> characters;
  const std::shared_ptr<IVfxPoolManager> vfxPools;
  const std::shared_ptr<IFeedbackController> feedback;
};

// Marks where abilities fired, until the next throw.
class CharacterActivationEventListener final : public virtual Service,
                                               public ICharacterActivationListener,
                                               public IGameplayEventListener,
                                               public IInitializable {
 public:
  void Initialize() override;
  void OnCharacterActivated(const Character& character, Vec3 position) override;
  void OnGameplayEvent(GameplayEvent event, const std::string& context) override;

 private:
  std::array<Ref<SceneObject>, 8> markers;
};

}  // namespace Talvero::Ottrel::Gameplay
