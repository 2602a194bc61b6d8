#include "gameplay/Runtime/Physics/kill-zones.h"

#include "commons/Runtime/Engine/message-bus.h"
#include "gameplay/Runtime/Bamboo/jointed-growth.h"
#include "gameplay/Runtime/Characters/caster-discards.h"
#include "gameplay/Runtime/Characters/in-flight.h"
#include "gameplay/Runtime/Projectiles/projectiles.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

class InstaKillZoneReceiver final : public GameplaySystemBase {
 public:
  void Initialize() override;

 private:
  void Kill(const InstaKillZoneContext& touch);
  void Discard(Character& hero);

  Needs<CasterDiscardQueue> discards;
  Needs<InFlightCharacterQueue> inFlight;
  Needs<ActiveJointedSegments> bamboo;
};

void KillZone::OnTriggerEntered(Collider& collider) {
  if (layerMask.Has(collider.object->Layer())) Destroy(*collider.object);
}

void KillZoneCollider::OnTriggerEnter(Collider& other) { killZone->OnTriggerEntered(other); }

void InstaKillZone::OnContactBegin(const Contact& contact) {
  MessageBus<InstaKillZoneContext>::SendMessage({.Collider = contact.other, .KillCharacters = killCharacters});
}

void InstaKillZone::OnTriggerEnter(Collider& other) {
  MessageBus<InstaKillZoneContext>::SendMessage({.Collider = &other, .KillCharacters = killCharacters});
}

void InstaKillZoneReceiver::Initialize() {
  MessageBus<InstaKillZoneContext>::RegisterListener(*this, [this](const InstaKillZoneContext& touch) { Kill(touch); });
}

void InstaKillZoneReceiver::Kill(const InstaKillZoneContext& touch) {
  const SceneObject& object = *touch.Collider->object;
  if (const auto projectile = object.Get<Projectile>()) {
    projectile->OnOutOfBounds();
  } else if (const auto hero = object.Get<Character>()) {
    if (touch.KillCharacters) Discard(*hero);
  } else if (const auto segment = object.Get<JointedSegment>()) {
    if (auto* grown = bamboo->FirstOrDefault([&](const auto& active) { return active.Segment == segment; }))
      grown->Lifetime = 0;
  } else if (const auto target = object.Get<Damageable>()) {
    target->InstaKill();
  }
}

void InstaKillZoneReceiver::Discard(Character& hero) {
  CasterDiscardContext* discard = discards->Find(hero);
  if (inFlight->Has(hero) || discard) {
    hero.HasEnteredKillZone = true;
    if (discard) discard->Reason = CasterDiscardReason::KillZone;
  } else {
    discards->Create({.Caster = &hero,
                      .Reason = CasterDiscardReason::KillZone,
                      .DiscardDelay = 0,
                      .InactiveTime = std::numeric_limits<float>::max()});
  }
}

REGISTER(KillZone)
REGISTER(KillZoneCollider)
REGISTER(InstaKillZone)

ROOM_SYSTEMS(InstaKillZoneReceiver)

}  // namespace Talvero::Ottrel::Gameplay
