#include "gameplay/Runtime/Characters/in-flight.h"

#include "commons/Runtime/News/news.h"
#include "game-commons/Runtime/Characters/character-configuration.h"
#include "game-commons/Runtime/Effects/body-effects.h"
#include "game-commons/Runtime/Parameters/operations.h"
#include "gameplay/Runtime/Characters/caster-collisions.h"
#include "gameplay/Runtime/Characters/caster-discards.h"
#include "gameplay/Runtime/UI/hud.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

class InFlightCharacterSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override;

 private:
  using AbilityPtr = std::shared_ptr<const Ability>;

  static bool Rests(InFlightCharacterContext& flight, float deltaTime);
  void Land(InFlightCharacterContext& flight, const AbilityPtr& ability, float fastest);
  void FireOnTap(InFlightCharacterContext& flight, const AbilityPtr& ability);
  void RequestDiscard();
  void QueueForDiscard(const InFlightCharacterContext& flight, CasterDiscardReason reason);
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

bool InFlightCharacterQueue::Has(const Caster& caster) const {
  return Any([&](const InFlightCharacterContext& flight) { return flight.Character.TryGet() == &caster; });
}

void InFlightCharacterQueue::TakeOut(const Caster& caster) {
  RemoveAll([&](const InFlightCharacterContext& flight) { return flight.Character.TryGet() == &caster; });
}

void DelayedAbilityTriggerQueue::FireNow() {
  for (DelayedSkillTriggerContext& trigger : Values()) trigger.ElapsedTime = std::numeric_limits<float>::max();
}

void InFlightCharacterSystem::Update(float deltaTime) {
  for (InFlightCharacterContext& flight : inFlight->Values()) {
    const Character& hero = *flight.Character;
    const AbilityPtr ability = characters->TryGetCharacter(hero.id)->ability;
    const float fastest = TakeContacts(*collisions, hero);
    if (fastest >= 0 || Rests(flight, deltaTime)) {
      Land(flight, ability, fastest);
      continue;
    }
    const int maxCharges = parameters->Get(hero.id, ability->abilityEffects.maxCharges);
    if (!hero.HasEnteredKillZone && flight.SkillActivated && flight.SkillActivationCount < maxCharges &&
        !IsAbilityDisabled(disablers, hero)) {
      FireOnTap(flight, ability);
      if (flight.SkillActivationCount >= maxCharges && !RemovesItself(hero, *ability))
        QueueForDiscard(flight, CasterDiscardReason::Delayed);
    } else if (hero.HasEnteredKillZone) {
      RequestDiscard();
      QueueForDiscard(flight, CasterDiscardReason::KillZone);
    }
  }
}

// A hero can come to rest on something that doesn't end flights (DoesNotDisableCaster). Its body may never fall asleep
// there, when what lies below it keeps moving.
bool InFlightCharacterSystem::Rests(InFlightCharacterContext& flight, float deltaTime) {
  constexpr float LongEnough = 1;
  const Body& body = *flight.Character->characterRigidbody;
  if (body.GravityScale() == 0 || !body.Simulated() || body.Type() != BodyType::Dynamic) return false;
  flight.RestTime = flight.Character->LiesStill() ? flight.RestTime + deltaTime : 0;
  return body.Asleep() || flight.RestTime >= LongEnough;
}

bool InFlightCharacterSystem::RemovesItself(const Character& hero, const Ability& ability) const {
  const auto* removal = ability.abilityEffects.Find<RemoveCaster>();
  return removal && parameters->Get(hero.id, removal->Enabled);
}

void InFlightCharacterSystem::Land(InFlightCharacterContext& flight, const AbilityPtr& ability, float fastest) {
  const Character& hero = *flight.Character;
  RequestDiscard();
  for (const int running : ActiveEffects<DeactivateOnImpact>(*executions, hero)) deactivations->Create({running});

  const auto* onImpact = ability->abilityEffects.Find<ActivationOnImpact>();
  const bool fires = onImpact && parameters->Get(hero.id, onImpact->Enabled) && flight.SkillActivationCount == 0 &&
                     fastest >= onImpact->relativeVelocityCutoff;
  if (fires) {
    delayedTriggers->Create({.Caster = flight.Character,
                             .Duration = parameters->Get(hero.id, ability->abilityEffects.duration),
                             .Effects = EffectsOf(ability),
                             .Delay = parameters->Get(hero.id, onImpact->Delay)});
    news->Tell(AbilityFired{});
    ++flight.SkillActivationCount;
    TellActivated(hero);
  }
  if (fires && RemovesItself(hero, *ability))
    inFlight->SafeRemove(flight);
  else
    QueueForDiscard(flight, CasterDiscardReason::Delayed);
}

void InFlightCharacterSystem::FireOnTap(InFlightCharacterContext& flight, const AbilityPtr& ability) {
  const Character& hero = *flight.Character;
  news->Tell(AbilityFired{.ByTap = true});
  activations->Create({.Effects = EffectsOf(ability),
                       .Duration = parameters->Get(hero.id, ability->abilityEffects.duration),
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

void InFlightCharacterSystem::QueueForDiscard(const InFlightCharacterContext& flight, CasterDiscardReason reason) {
  constexpr float SecondsAtRest = 5;
  inFlight->SafeRemove(flight);
  discards->CreateOnce({.Caster = flight.Character, .Reason = reason, .DiscardDelay = SecondsAtRest});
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

ROOM_SYSTEMS(InFlightCharacterSystem, DelayedAbilityActivationSystem)
ROOM_QUEUE(InFlightCharacterQueue, 4)
ROOM_QUEUE(DelayedAbilityTriggerQueue, 4)

}  // namespace Talvero::Ottrel::Gameplay
