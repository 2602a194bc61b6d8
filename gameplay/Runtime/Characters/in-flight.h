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
  void Update(float deltaTime) override;

 private:
  Needs<IgnoreCasterCollisions> ignored;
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
  void Initialize() override;

 private:
  void OnCollision(const CollisionContext& collision);
  bool Counts(const CollisionContext& collision) const;

  Needs<CasterCollisionQueue> collisions;
  Needs<IVfxPoolManager> vfxPools;
  Needs<VfxSettings> settings;
  NeedsAll<ICasterCollisionReceiver> receivers;
  Needs<IgnoreCasterCollisions> ignored;
};

class InFlightCharacterSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override;

 private:
  void Land(InFlightCharacterContext& flight, const Ability& ability, float fastest);
  void FireOnTap(InFlightCharacterContext& flight, const Ability& ability);
  void RequestDiscard();
  void QueueForDiscard(InFlightCharacterContext& flight, bool instant);
  bool RemovesItself(const Character& hero, const Ability& ability) const;
  void TellActivated(const Character& hero);

  Needs<InFlightCharacterQueue> inFlight;
  Needs<CasterCollisionQueue> collisions;
  Needs<DelayedAbilityTriggerQueue> delayedTriggers;
  Needs<CasterDiscardQueue> discards;
  Needs<AbilityActivationQueue> activations;
  Needs<AbilityExecutionQueue> executions;
  Needs<AbilityDeactivationQueue> deactivations;
  Needs<ICharacterCollection> characters;
  Needs<IParameterProvider> parameters;
  NeedsAll<ICharacterAbilityDisabler> disablers;
  NeedsAll<ICharacterActivationListener> activationListeners;
  Needs<HudVisibilityContext> hud;
  Needs<IDiscardRequester> discardRequester;
  Needs<IGameplayAnalyticsCollector> analytics;
};

class DelayedAbilityActivationSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override;

 private:
  Needs<DelayedAbilityTriggerQueue> triggers;
  Needs<AbilityExecutionQueue> executions;
  NeedsAll<ICharacterAbilityDisabler> disablers;
};

class CasterDiscardSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override;

 private:
  bool IsBusy(const Caster& caster) const;
  void Discard(Caster& caster);

  Needs<CasterDiscardQueue> discards;
  Needs<InFlightCharacterQueue> inFlight;
  Needs<CasterCollisionQueue> collisions;
  Needs<AbilityActivationQueue> activations;
  Needs<AbilityExecutionQueue> executions;
  Needs<DelayedAbilityTriggerQueue> delayedTriggers;
  Needs<CasterRemovalAnimationQueue> removals;
  NeedsAll<ICasterDiscardListener> listeners;
};

// Takes casters away when their removal has been seen.
class CasterRemovalAnimationSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override;

 private:
  void Remove(Caster& caster);

  Needs<CasterRemovalAnimationQueue> removals;
  Needs<CasterCollisionQueue> collisions;
  NeedsAll<IGamePool> pools;
  Needs<ICharacterCollection> characters;
  Needs<IVfxPoolManager> vfxPools;
  Needs<IFeedbackController> feedback;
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
