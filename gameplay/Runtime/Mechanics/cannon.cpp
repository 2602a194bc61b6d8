#include "gameplay/Runtime/Mechanics/cannon.h"

#include "commons/Runtime/Engine/message-bus.h"
#include "engine/data/describe.h"
#include "engine/lists.h"
#include "gameplay/Runtime/Vfx/tracked-vfx.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

// A cannon has got hold of something; nothing has happened to it yet.
struct CannonCollisionContext {
  Ref<Gameplay::Cannon> Cannon;
  Ref<Engine::Body> Body;
};

class CannonSystem final : public GameplaySystemBase {
 public:
  static constexpr float Timeout = 0.1f;  // seconds after a shot in which no cannon catches the same body
  void Initialize() override;
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  struct CannonTimeout {
    Ref<Body> body;
    float seconds;
  };
  void Hold(const CannonCollisionContext& caught);
  void Fire(const ActiveCannonContext& loaded);

  Needs<ActiveCannonQueue> held;
  Needs<TrackedVfxQueue> trackedVfx;
  std::vector<CannonTimeout> timeouts;
};

void Cannon::FixedUpdate() {
  cooldown -= Time::FixedDelta;
  if (cooldown > 0 || (FireCount > 0 && fired >= FireCount)) return;
  std::array<Ref<Collider>, 10> buffer;
  for (const Ref<Collider>& inside : Physics::Overlap(*triggerCollider, {}, buffer))
    if (const Ref<Body> body = inside->GetBody(); body && body->Type() == BodyType::Dynamic)
      MessageBus<CannonCollisionContext>::SendMessage({this, body});
}

void Cannon::OnLoaded() {
  if (animator) animator->Play("Load");
}

void Cannon::OnFired() {
  if (animator) animator->Play("Shoot");
  cooldown = FireCooldown;
  ++fired;
}

void CannonSystem::Initialize() {
  MessageBus<CannonCollisionContext>::RegisterListener(*this,
                                                       [this](const CannonCollisionContext& caught) { Hold(caught); });
}

void CannonSystem::Hold(const CannonCollisionContext& caught) {
  const bool isLoaded = held->Any([&](const ActiveCannonContext& loaded) { return loaded.Cannon == caught.Cannon; });
  const bool isJustFired = FindBy(&CannonTimeout::body, caught.Body, timeouts);
  if (isLoaded || isJustFired || !caught.Body->Simulated()) return;
  Capture(*caught.Body);
  caught.Body->object->SetActive(false);
  caught.Cannon->OnLoaded();
  held->Create({.Cannon = caught.Cannon, .Body = caught.Body, .TimeToFire = caught.Cannon->FireDelay});
}

void CannonSystem::FixedUpdate(float fixedDeltaTime) {
  std::erase_if(timeouts, [=](CannonTimeout& timeout) { return (timeout.seconds -= fixedDeltaTime) <= 0; });
  for (ActiveCannonContext& loaded : held->Values()) {
    loaded.TimeToFire -= fixedDeltaTime;
    if (loaded.TimeToFire > 0 && loaded.Cannon && loaded.Body) continue;
    held->SafeRemove(loaded);
    if (loaded.Body) Fire(loaded);
  }
}

void CannonSystem::Fire(const ActiveCannonContext& loaded) {
  Body& body = *loaded.Body;
  if (!loaded.Cannon) return Release(body, body.Position(), Vec2(0));  // it has been destroyed
  Cannon& cannon = *loaded.Cannon;
  Release(body, Flat(cannon.launchTransform->Position()), cannon.launchTransform->Up() * cannon.LaunchForce);
  cannon.OnFired();
  timeouts.push_back({loaded.Body, Timeout});
  if (cannon.vfxDuration > 0)
    trackedVfx->Create({.VfxKey = cannon.vfxKey, .TrackedObject = body.object, .Lifetime = cannon.vfxDuration});
}

REGISTER(Cannon)

ROOM_SYSTEMS(CannonSystem)
ROOM_QUEUE(ActiveCannonQueue, 8)

}  // namespace Talvero::Ottrel::Gameplay
