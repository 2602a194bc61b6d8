#include "gameplay/Runtime/Physics/damage.h"

#include "commons/Runtime/Engine/message-bus.h"
#include "gameplay/Runtime/Characters/character.h"
#include "gameplay/Runtime/Physics/captors.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

void DamageApplier::Initialize() {
  MessageBus<DamageContext>::RegisterListener(*this, [this](const DamageContext& damage) { OnDamage(damage); });
}

// Heroes bring their strength in their mass.
void DamageApplier::OnDamage(const DamageContext& damage) {
  const Contact& contact = *damage.Collision;
  if (IsHeld(rigidbodyCaptors, contact.otherBody)) return;
  const bool byHero = static_cast<bool>(contact.otherObject->Get<Character>());
  damage.Target->TakeDamage(damage.BaseDamage * (byHero ? 1 : powerScaleProvider->Get()));
}

void DamageApplier::DealDamage(Damageable& damageable, float damage) {
  damageable.TakeDamage(damage * powerScaleProvider->Get());
}

void OutOfBoundsReceiver::Initialize() {
  MessageBus<OutOfBoundsContext>::RegisterListener(*this, [this](const OutOfBoundsContext& context) {
    if (!IsHeld(rigidbodyCaptors, context.Rigidbody)) context.Subject->OnOutOfBounds();
  });
}

ROOM_SYSTEMS(OutOfBoundsReceiver)
ROOM_SERVICES(DamageApplier)

}  // namespace Talvero::Ottrel::Gameplay
