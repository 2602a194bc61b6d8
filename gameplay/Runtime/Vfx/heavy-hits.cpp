// What is heavy, is felt: when a thrown hero first hits something hard, the room trembles and time holds its breath.
#include "gameplay/Runtime/Characters/caster-collisions.h"
#include "gameplay/Runtime/Explosions/explosions.h"
#include "gameplay/Runtime/Turns/gameplay-events.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

class HeavyHits final : public GameplayEventListenerBase,
                        public ICasterCollisionReceiver,
                        public ITickable,
                        public IDisposable {
 public:
  void ReceiveCollision(const CollisionContext& collision) override;
  void Tick() override;
  void Dispose() override { Release(); }

 protected:
  void OnCharacterThrowInternal(const std::string& characterId) override { waits = true; }

 private:
  void Release();

  Needs<ActiveScreenShakes> screenShakes;
  bool waits = false;  // for the first hit of a throw
  float held = 0;      // seconds for which time still stands
  Time::Factor time;
};

constexpr float HeavyImpact = 10;  // kilograms times metres a second
constexpr float HeldSeconds = 0.06f, HeldScale = 0.05f;

void HeavyHits::ReceiveCollision(const CollisionContext& collision) {
  const Caster& hero = *collision.Caster;
  const float impact = glm::length(collision.RelativeVelocity) * hero.characterRigidbody->Mass();
  if (impact < HeavyImpact || !std::exchange(waits, false)) return;
  const float strength = std::min(impact / HeavyImpact, 3.0f) * 0.035f;
  screenShakes->Create({.Parameters = {.Duration = 0.18f,
                                       .Frequency = 70,
                                       .AmplitudeX = strength,
                                       .AmplitudeY = strength,
                                       .CameraShakeIntensity = 1}});
  held = HeldSeconds;
  time.Set(HeldScale);
}

void HeavyHits::Tick() {
  if (held > 0 && (held -= Time::UnscaledDelta()) <= 0) Release();
}

void HeavyHits::Release() {
  held = 0;
  time.Set(1);
}

ROOM_SERVICES(HeavyHits)

}  // namespace Talvero::Ottrel::Gameplay
