// The rules of damage in a room.
#pragma once

#include "commons/Runtime/Gameplay/gameplay-systems.h"
#include "gameplay/Runtime/Physics/captors.h"
#include "gameplay/Runtime/Physics/damageable.h"
#include "gameplay/Runtime/Power/power.h"

namespace Talvero::Ottrel::Gameplay {

class DamageApplier final : public virtual Service, public IInitializable {
 public:
  void Initialize() override;
  void DealDamage(Damageable& damageable, float damage);  // of an effect

 private:
  void OnDamage(const DamageContext& damage);

  NeedsAll<IRigidbodyCaptor> rigidbodyCaptors;
  Needs<IPowerScaleProvider> powerScaleProvider;
};

// Tells those that have left the play area, unless something holds them.
class OutOfBoundsReceiver final : public GameplaySystemBase {
 public:
  void Initialize() override;

 private:
  NeedsAll<IRigidbodyCaptor> rigidbodyCaptors;
};

}  // namespace Talvero::Ottrel::Gameplay
