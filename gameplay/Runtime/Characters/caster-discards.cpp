#include "gameplay/Runtime/Characters/caster-discards.h"

#include "commons/Runtime/Feedback/feedback.h"
#include "commons/Runtime/Vfx/vfx.h"
#include "gameplay/Runtime/Characters/caster-collisions.h"
#include "gameplay/Runtime/Characters/in-flight.h"
#include "gameplay/Runtime/Propulsion/propulsion.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

struct CasterRemovalAnimationContext {
  Ref<Gameplay::Caster> Caster;
  float RemainingTime = 0;
};
using CasterRemovalAnimationQueue = ReferenceContextCollectionBase<CasterRemovalAnimationContext>;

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

CasterDiscardContext* CasterDiscardQueue::Find(const Caster& caster) {
  return FirstOrDefault([&](const CasterDiscardContext& discard) { return discard.Caster.TryGet() == &caster; });
}

void CasterDiscardQueue::CreateOnce(const CasterDiscardContext& discard) {
  if (!Find(*discard.Caster)) Create(discard);
}

void CasterDiscardSystem::Update(float deltaTime) {
  for (CasterDiscardContext& discard : discards->Values()) {
    Caster& caster = *discard.Caster;
    const Body& body = *caster.characterRigidbody;
    const bool rests = body.Asleep() || caster.LiesStill() || caster.HasEnteredKillZone;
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
  inFlight->TakeOut(caster);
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

ROOM_SYSTEMS(CasterDiscardSystem, CasterRemovalAnimationSystem)
ROOM_QUEUE(CasterDiscardQueue, 6)
ROOM_QUEUE(CasterRemovalAnimationQueue, 5)

}  // namespace Talvero::Ottrel::Gameplay
