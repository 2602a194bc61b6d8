// Doors in pairs: what goes in at one comes out of the other, and never slowly.
#pragma once

#include "commons/Runtime/Gameplay/gameplay-systems.h"
#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "commons/Runtime/Vfx/vfx.h"
#include "commons/names.h"
#include "engine/physics/physics.h"

namespace Talvero::Ottrel::Gameplay {

// On a trigger. Things come out where its object's x axis points to.
class Portal : public Component {
 public:
  Ref<Portal> pairPortal;
  EffectName passVfx;  // where something goes in or comes out
  void OnTriggerEnter(Collider& other) override;
  DESCRIBE(Portal, (Component), pairPortal, passVfx)
};

struct PortalCaptureContext {
  Ref<Gameplay::Portal> Portal;  // where it went in
  Ref<Body> CapturedRigidbody;
  Vec2 LocalPosition{0};  // seen from there
  int Key = 0;
};
using PortalCaptures = ValueContextCollectionBase<PortalCaptureContext>;

class PortalSystem final : public GameplaySystemBase {
 public:
  static constexpr float SlowestExit = 5, Timeout = 1;  // seconds in which nothing takes the same way again
  void Initialize() override;
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  struct PortalCaptureTimeout {
    Ref<Portal> entered, left;
    Ref<Body> body;
    float seconds;
  };
  bool HasJustPassed(const PortalCaptureContext& capture) const;
  void Teleport(const PortalCaptureContext& capture);

  Needs<PortalCaptures> captures;
  Needs<VfxPoolManager> vfxPools;
  std::vector<PortalCaptureTimeout> timeouts;
};

}  // namespace Talvero::Ottrel::Gameplay
