#include "gameplay/Runtime/Characters/in-flight.h"

#include "commons/Runtime/Engine/message-bus.h"
#include "commons/Runtime/Feedback/feedback.h"
#include "commons/Runtime/News/news.h"
#include "game-commons/Runtime/Characters/character-configuration.h"
#include "game-commons/Runtime/Effects/body-effects.h"
#include "game-commons/Runtime/Parameters/operations.h"
#include "gameplay/Runtime/Propulsion/propulsion.h"
#include "gameplay/Runtime/Turns/gameplay-events.h"
#include "gameplay/Runtime/UI/hud.h"
#include "gameplay/Runtime/Vfx/radial-vfx.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

struct CasterRemovalAnimationContext {
  Ref<Gameplay::Caster> Caster;
  float RemainingTime = 0;
};

using CasterRemovalAnimationQueue = ReferenceContextCollectionBase<CasterRemovalAnimationContext>;

class IgnoreCasterCollisionsSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override;

 private:
  Needs<IgnoreCasterCollisions> ignored;
};

struct ICharacterActivationListener {
  virtual void OnCharacterActivated(const Character& character, Vec3 position) = 0;
};

class InFlightCharacterSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override;

 private:
  static bool Rests(InFlightCharacterContext& flight, float deltaTime);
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
  Needs<CharacterCollection> characters;
  Needs<IParameterProvider> parameters;
  NeedsAll<ICharacterAbilityDisabler> disablers;
  NeedsAll<ICharacterActivationListener> activationListeners;
  Needs<HudVisibilityContext> hud;
  Needs<IDiscardRequester> discardRequester;
  Needs<News> news;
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
  Needs<PropulsionBodies> driven;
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
  Needs<CharacterCollection> characters;
  Needs<VfxPoolManager> vfxPools;
  Needs<IFeedbackController> feedback;
};

// Gathers what casters touch in the physics steps for the next frame.
class CharacterCollisionMessageCollector final : public GameplaySystemBase {
 public:
  void Initialize() override;

 private:
  void OnCollision(const CollisionContext& collision);
  bool Counts(const CollisionContext& collision) const;
  void Thud(float speed);

  Needs<CasterCollisionQueue> collisions;
  Needs<VfxPoolManager> vfxPools;
  Needs<VfxSettings> settings;
  NeedsAll<ICasterCollisionReceiver> receivers;
  Needs<IgnoreCasterCollisions> ignored;
  Needs<IFeedbackController> feedback;
  float lastThud = -INFINITY, lastStrength = 0;  // its game time, and how hard it was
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
  Needs<CharacterCollection> characters;
};

constexpr float DiscardDelay = 5;  // seconds at rest after landing
constexpr float RestingSpeed = 0.1f;

void IgnoreCasterCollisionsSystem::Update(float deltaTime) {
  ignored->RemoveAll([=](IgnoreCasterCollision& pair) { return (pair.RemainingTime -= deltaTime) <= 0; });
}

// --- contacts

void CharacterCollisionMessageCollector::Initialize() {
  MessageBus<CollisionContext>::RegisterListener(*this,
                                                 [this](const CollisionContext& collision) { OnCollision(collision); });
}

bool CharacterCollisionMessageCollector::Counts(const CollisionContext& collision) const {
  return !collision.Other->Get<DoesNotDisableCaster>() && !ignored->Any([&](const IgnoreCasterCollision& pair) {
    return pair.Caster == collision.Caster && pair.Collider == collision.OtherCollider;
  });
}

void CharacterCollisionMessageCollector::OnCollision(const CollisionContext& collision) {
  if (Counts(collision)) {
    collisions->Create(collision);
    collision.Caster->Collided = true;
    if (const auto hero = As<Character>(collision.Caster)) hero->visuals->SetCollided(true);
  }
  for (const auto& receiver : receivers) receiver->ReceiveCollision(collision);
  const float speed = glm::length(collision.RelativeVelocity);
  if (collision.HideVfx || speed < settings->MinCollisionEffectVelocity) return;
  vfxPools->Show("CharacterHit", Vec3(collision.Position, -2));
  Thud(speed);
}

// As loud as it was hit. Who tumbles through a tower touches ten things at once: a hit covers softer ones after it.
void CharacterCollisionMessageCollector::Thud(float speed) {
  constexpr float Covered = 0.25f, Softest = 0.15f, Hardest = 25;
  const float strength =
      Clamp01((speed - settings->MinCollisionEffectVelocity) / (Hardest - settings->MinCollisionEffectVelocity));
  if (Time::Now() - lastThud < Covered && strength <= lastStrength) return;
  lastThud = Time::Now();
  lastStrength = strength;
  feedback->PlayFeedbackCustom("hero_hit", std::lerp(Softest, 1.0f, strength));
}

// --- in flight

void InFlightCharacterSystem::Update(float deltaTime) {
  for (InFlightCharacterContext& flight : inFlight->Values()) {
    const Character& hero = *flight.Character;
    const Ability& ability = *characters->TryGetCharacter(hero.id)->ability;
    const float fastest = TakeContacts(*collisions, hero);
    if (fastest >= 0 || Rests(flight, deltaTime)) {
      Land(flight, ability, fastest);
      continue;
    }
    const int maxCharges = parameters->Get(hero.id, ability.abilityEffects.maxCharges);
    if (!hero.HasEnteredKillZone && flight.SkillActivated && flight.SkillActivationCount < maxCharges &&
        !IsAbilityDisabled(disablers, hero)) {
      FireOnTap(flight, ability);
      if (flight.SkillActivationCount >= maxCharges && !RemovesItself(hero, ability)) QueueForDiscard(flight, false);
    } else if (hero.HasEnteredKillZone) {
      RequestDiscard();
      QueueForDiscard(flight, true);
    }
  }
}

// On something that it didn't count as landing on. What lies restless below it may keep its body awake.
bool InFlightCharacterSystem::Rests(InFlightCharacterContext& flight, float deltaTime) {
  constexpr float LongEnough = 1;
  const Body& body = *flight.Character->characterRigidbody;
  if (body.GravityScale() == 0 || !body.Simulated()) return false;
  flight.RestTime = glm::length(body.Velocity()) < RestingSpeed ? flight.RestTime + deltaTime : 0;
  return body.Asleep() || flight.RestTime >= LongEnough;
}

float TakeContacts(CasterCollisionQueue& collisions, const Caster& caster) {
  float fastest = -1;
  for (const CollisionContext& collision : collisions.Values()) {
    if (collision.Caster.TryGet() != &caster) continue;
    fastest = std::max(fastest, glm::dot(collision.RelativeVelocity, collision.RelativeVelocity));
    collisions.SafeRemove(collision);
  }
  return fastest;
}

bool InFlightCharacterSystem::RemovesItself(const Character& hero, const Ability& ability) const {
  const auto* removal = ability.abilityEffects.Find<RemoveCaster>();
  return removal && parameters->Get(hero.id, removal->Enabled);
}

void InFlightCharacterSystem::Land(InFlightCharacterContext& flight, const Ability& ability, float fastest) {
  const Character& hero = *flight.Character;
  RequestDiscard();
  for (const int running : ActiveEffects<DeactivateOnImpact>(*executions, hero)) deactivations->Create({running});

  const auto* onImpact = ability.abilityEffects.Find<ActivationOnImpact>();
  const bool fires = onImpact && parameters->Get(hero.id, onImpact->Enabled) && flight.SkillActivationCount == 0 &&
                     fastest >= onImpact->relativeVelocityCutoff;
  if (fires) {
    delayedTriggers->Create({.Caster = flight.Character,
                             .Duration = parameters->Get(hero.id, ability.abilityEffects.duration),
                             .Effects = EffectsOf(characters->TryGetCharacter(hero.id)->ability),
                             .Delay = parameters->Get(hero.id, onImpact->Delay)});
    news->Tell(AbilityFired{});
    ++flight.SkillActivationCount;
    TellActivated(hero);
  }
  if (fires && RemovesItself(hero, ability))
    inFlight->SafeRemove(flight);
  else
    QueueForDiscard(flight, false);
}

void InFlightCharacterSystem::FireOnTap(InFlightCharacterContext& flight, const Ability& ability) {
  const Character& hero = *flight.Character;
  news->Tell(AbilityFired{.ByTap = true});
  activations->Create({.Effects = EffectsOf(characters->TryGetCharacter(hero.id)->ability),
                       .Duration = parameters->Get(hero.id, ability.abilityEffects.duration),
                       .Caster = flight.Character,
                       .Position = hero.characterRigidbody->Position()});
  RequestDiscard();
  flight.SkillActivated = false;
  ++flight.SkillActivationCount;
  TellActivated(hero);
}

void InFlightCharacterSystem::TellActivated(const Character& hero) {
  for (const auto& listener : activationListeners) listener->OnCharacterActivated(hero, hero.object->Position());
}

void InFlightCharacterSystem::RequestDiscard() {
  hud->RequestedVisibility = true;
  discardRequester->TryRequestDiscard();
}

void InFlightCharacterSystem::QueueForDiscard(InFlightCharacterContext& flight, bool instant) {
  inFlight->SafeRemove(flight);
  const Ref<Caster> caster = flight.Character;
  if (discards->Any([&](const CasterDiscardContext& discard) { return discard.Caster == caster; })) return;
  discards->Create({.Caster = caster,
                    .Reason = instant ? CasterDiscardReason::KillZone : CasterDiscardReason::Delayed,
                    .DiscardDelay = DiscardDelay});
}

void DelayedAbilityActivationSystem::Update(float deltaTime) {
  triggers->RemoveAll([](const DelayedSkillTriggerContext& trigger) { return !trigger.Caster; });
  for (DelayedSkillTriggerContext& trigger : triggers->Values()) {
    const auto hero = As<Character>(trigger.Caster);
    if (hero && IsAbilityDisabled(disablers, *hero)) continue;
    trigger.ElapsedTime += deltaTime;
    if (trigger.ElapsedTime <= trigger.Delay) continue;
    const Caster& caster = *trigger.Caster;
    executions->Create({.Duration = trigger.Duration,
                        .Effects = trigger.Effects,
                        .ActivationPosition = caster.characterRigidbody->Position(),
                        .ActivationReason = ActivationReason::Impact,
                        .AbilityCastingContext = {.Caster = trigger.Caster, .CasterBody = caster.characterRigidbody}});
    triggers->SafeRemove(trigger);
  }
}

// --- leaving

void CasterDiscardSystem::Update(float deltaTime) {
  for (CasterDiscardContext& discard : discards->Values()) {
    Caster& caster = *discard.Caster;
    const Body& body = *caster.characterRigidbody;
    const bool rests = body.Asleep() || glm::length(body.Velocity()) < RestingSpeed || caster.HasEnteredKillZone;
    discard.InactiveTime = rests ? discard.InactiveTime + deltaTime : 0;
    if (IsBusy(caster)) continue;
    const bool now = (discard.Reason == CasterDiscardReason::KillZone && caster.HasEnteredKillZone) ||
                     discard.Reason == CasterDiscardReason::Ability || discard.InactiveTime >= discard.DiscardDelay;
    if (!now) continue;
    discards->SafeRemove(discard);
    Discard(caster);
  }
}

bool CasterDiscardSystem::IsBusy(const Caster& caster) const {
  return activations->Any([&](const AbilityActivationContext& wanted) {
    return wanted.Caster.TryGet() == &caster;
  }) || executions->Any([&](const AbilityExecutionContext& running) {
    return running.AbilityCastingContext.Caster.TryGet() == &caster;
  }) || driven->Any([&](const ActionPropulsionContext& drive) { return drive.Rigidbody == caster.characterRigidbody; });
}

// Nothing of a caster may wait for its next throw.
void CasterDiscardSystem::Discard(Caster& caster) {
  const auto isOfCaster = [&](const auto& context) { return context.Caster.TryGet() == &caster; };
  if (removals->Any(isOfCaster)) return;  // it fell into something deadly on its way out
  activations->RemoveAll(isOfCaster);
  delayedTriggers->RemoveAll(isOfCaster);
  inFlight->RemoveAll([&](const InFlightCharacterContext& flight) { return flight.Character.TryGet() == &caster; });
  TakeContacts(*collisions, caster);
  removals->Create({.Caster = &caster, .RemainingTime = caster.RemovalTime()});
  if (auto* hero = dynamic_cast<Character*>(&caster)) hero->visuals->SetRemoved();
  for (const auto& listener : listeners) listener->OnCasterDiscarded(caster);
}

void CasterRemovalAnimationSystem::Update(float deltaTime) {
  for (CasterRemovalAnimationContext& removal : removals->Values()) {
    if (removal.RemainingTime > 0) {
      removal.RemainingTime -= deltaTime;
      continue;
    }
    removals->SafeRemove(removal);
    Remove(*removal.Caster);
  }
}

void CasterRemovalAnimationSystem::Remove(Caster& caster) {
  TakeContacts(*collisions, caster);  // it may have touched something while it went
  const Vec3 position = caster.object->Position();
  for (const auto& pool : pools)
    if (pool->TryDiscard(caster)) break;
  const CharacterConfiguration* hero = characters->TryGetCharacter(caster.id);
  if (!hero) return;
  vfxPools->Show(hero->removeVfx, position);
  feedback->PlayFeedback(hero->removalFeedback);
}

// --- where abilities fired

void CharacterActivationEventListener::Initialize() {
  for (Ref<SceneObject>& marker : markers) {
    marker = &Clone(Assets::NeedTemplate("CharacterActivationSprite"));
    marker->SetActive(false);
  }
}

void CharacterActivationEventListener::OnCharacterActivated(const Character& character, Vec3 position) {
  for (const Ref<SceneObject>& marker : markers) {
    if (marker->ActiveSelf()) continue;
    marker->SetActive(true);
    marker->SetPosition(position);
    const CharacterConfiguration& hero = *characters->TryGetCharacter(character.id);
    const Ref<SpriteRenderer> mark = marker->Get<SpriteRenderer>();
    mark->sprite = hero.activationSprite;
    mark->color = hero.cardOutlineColor.WithAlpha(mark->color.a);
    return;
  }
}

void CharacterActivationEventListener::OnGameplayEvent(GameplayEvent event, const std::string& context) {
  if (event != GameplayEvent::Throw) return;
  for (const Ref<SceneObject>& marker : markers) marker->SetActive(false);
}

REGISTER(DoesNotDisableCaster)

ROOM_SYSTEMS(InFlightCharacterSystem, IgnoreCasterCollisionsSystem, DelayedAbilityActivationSystem, CasterDiscardSystem,
             CasterRemovalAnimationSystem)
ROOM_SYSTEMS(CharacterCollisionMessageCollector)
ROOM_SERVICES(CharacterActivationEventListener)
ROOM_QUEUE(IgnoreCasterCollisions, 5)
ROOM_QUEUE(CasterCollisionQueue, 32)
ROOM_QUEUE(CasterDiscardQueue, 6)
ROOM_QUEUE(CasterRemovalAnimationQueue, 5)
ROOM_QUEUE(DelayedAbilityTriggerQueue, 4)
ROOM_QUEUE(InFlightCharacterQueue, 4)

}  // namespace Talvero::Ottrel::Gameplay
