#include "gameplay/Runtime/Mechanics/launcher.h"

#include "commons/Runtime/Engine/message-bus.h"
#include "engine/data/describe.h"
#include "gameplay/Runtime/Vfx/radial-vfx.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

// A cannon has got hold of something; nothing has happened to it yet.
struct LauncherCollisionContext {
  Ref<Gameplay::Launcher> Launcher;
  Ref<Engine::Body> Body;
};

class LauncherSystem final : public GameplaySystemBase {
 public:
  static constexpr float Timeout = 0.1f;  // seconds after a shot in which no cannon catches the same body
  void Initialize() override;
  void FixedUpdate(float fixedDeltaTime) override;

 private:
  struct LauncherTimeout {
    Ref<Body> body;
    float seconds;
  };
  void Hold(const LauncherCollisionContext& caught);
  void Fire(const ActiveLauncherContext& loaded);

  Needs<ActiveLauncherQueue> held;
  Needs<TrackedVfxQueue> trackedVfx;
  std::vector<LauncherTimeout> timeouts;
};

void Launcher::FixedUpdate() {
  cooldown -= Time::FixedDelta;
  if (cooldown > 0 || (FireCount > 0 && fired >= FireCount)) return;
  std::array<Ref<Collider>, 10> buffer;
  for (const Ref<Collider>& inside : Physics::Overlap(*triggerCollider, {}, buffer))
    if (const Ref<Body> body = inside->GetBody(); body && body->Type() == BodyType::Dynamic)
      MessageBus<LauncherCollisionContext>::SendMessage({this, body});
}

void Launcher::OnLoaded() {
  if (animator) animator->Trigger("Load");
}

void Launcher::OnFired() {
  if (animator) animator->Trigger("Shoot");
  cooldown = FireCooldown;
  ++fired;
}

void LauncherSystem::Initialize() {
  MessageBus<LauncherCollisionContext>::RegisterListener(
      *this, [this](const LauncherCollisionContext& caught) { Hold(caught); });
}

void LauncherSystem::Hold(const LauncherCollisionContext& caught) {
  const bool isLoaded =
      held->Any([&](const ActiveLauncherContext& loaded) { return loaded.Launcher == caught.Launcher; });
  const bool isJustFired = std::any_of(timeouts.begin(), timeouts.end(),
                                       [&](const LauncherTimeout& timeout) { return timeout.body == caught.Body; });
  if (isLoaded || isJustFired || !caught.Body->Simulated()) return;
  Capture(*caught.Body);
  caught.Body->object->SetActive(false);
  caught.Launcher->OnLoaded();
  held->Create({.Launcher = caught.Launcher, .Body = caught.Body, .TimeToFire = caught.Launcher->FireDelay});
}

void LauncherSystem::FixedUpdate(float fixedDeltaTime) {
  std::erase_if(timeouts, [=](LauncherTimeout& timeout) { return (timeout.seconds -= fixedDeltaTime) <= 0; });
  for (ActiveLauncherContext& loaded : held->Values()) {
    loaded.TimeToFire -= fixedDeltaTime;
    if (loaded.TimeToFire > 0 && loaded.Launcher && loaded.Body) continue;
    held->SafeRemove(loaded);
    if (loaded.Body) Fire(loaded);
  }
}

void LauncherSystem::Fire(const ActiveLauncherContext& loaded) {
  Body& body = *loaded.Body;
  if (!loaded.Launcher) return Release(body, body.Position(), Vec2(0));  // it has been destroyed
  Launcher& cannon = *loaded.Launcher;
  Release(body, Flat(cannon.launchTransform->Position()), cannon.launchTransform->Up() * cannon.LaunchForce);
  cannon.OnFired();
  timeouts.push_back({loaded.Body, Timeout});
  if (cannon.vfxDuration > 0)
    trackedVfx->Create({.VfxKey = cannon.vfxKey, .TrackedObject = body.object, .Lifetime = cannon.vfxDuration});
}

REGISTER(Launcher)

ROOM_SYSTEMS(LauncherSystem)
ROOM_QUEUE(ActiveLauncherQueue, 8)

}  // namespace Talvero::Ottrel::Gameplay
