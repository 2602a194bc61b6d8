#include "gameplay/Runtime/Mechanics/moving-platforms.h"

#include "engine/data/describe.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

void MovingPlatform::OnCreated() {
  start = rigidbody2d->Position();
  const Vec2 way = Normalized(direction), more = way * (trackSpritePadding / 2);
  if (track) track->points = {-more, way * distance + more};
}

float MovingPlatform::DistanceAfter(float seconds) const {
  const float journey = JourneyTime(), ramp = journey * timeSpentAccelerating / 2;
  float t = std::fmod(seconds, 2 * journey);
  if (t > journey) t = 2 * journey - t;
  if (t < ramp) return maxSpeed * t * t / (2 * ramp);
  const float left = journey - t;
  if (left < ramp) return distance - maxSpeed * left * left / (2 * ramp);
  return maxSpeed * (t - ramp / 2);
}

void MovingPlatform::Move(float seconds) {
  const float gone = DistanceAfter(seconds);
  rigidbody2d->SetVelocity((start + Normalized(direction) * gone - rigidbody2d->Position()) / Time::FixedDelta);
  if (rotateTransform) rotateTransform->SetLocalRotation(gone * maxRotationSpeed / maxSpeed);
}

void MovingPlatformsSystem::FixedUpdate(float fixedDeltaTime) {
  elapsed += fixedDeltaTime;
  for (const Ref<MovingPlatform>& platform : platforms)
    if (platform) platform->Move(elapsed);
}

void MovingPlatformsSystem::OnPaused(bool paused) {
  for (const Ref<MovingPlatform>& platform : platforms)
    if (platform && paused) platform->rigidbody2d->SetVelocity(Vec2(0));
}

REGISTER(MovingPlatform)

ROOM_SYSTEMS(MovingPlatformsSystem)

}  // namespace Talvero::Ottrel::Gameplay
