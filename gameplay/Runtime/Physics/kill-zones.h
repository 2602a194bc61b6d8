// Places that take things out of the room.
#pragma once

#include "commons/talvero.h"
#include "engine/physics/physics.h"

namespace Talvero::Ottrel::Gameplay {

// Destroys what gets into it; its area is any number of triggers. Heroes leave by themselves (Caster).
class KillZone : public Component {
 public:
  LayerMask layerMask;  // of what it destroys
  void OnTriggerEntered(Collider& collider);
  DESCRIBE(KillZone, (Component), layerMask)
};
class KillZoneCollider : public Component {
 public:
  Ref<KillZone> killZone;
  void OnTriggerEnter(Collider& other) override;
  DESCRIBE(KillZoneCollider, (Component), killZone)
};

// Kills what touches it.
class InstaKillZone : public Component {
 public:
  bool killCharacters = false;
  void OnContactBegin(const Contact& contact) override;
  void OnTriggerEnter(Collider& other) override;
  DESCRIBE(InstaKillZone, (Component), killCharacters)
};
struct InstaKillZoneContext {
  Ref<Engine::Collider> Collider;  // what touched it
  bool KillCharacters = false;
};

}  // namespace Talvero::Ottrel::Gameplay
