// Platforms that go to and fro, and take along what stands on them.
#pragma once

#include "commons/Runtime/Gameplay/gameplay-systems.h"
#include "engine/drawing/render.h"

namespace Talvero::Ottrel::Gameplay {

// What hangs below the moving body rides along: static blocks, for example.
class MovingPlatform : public Component {
 public:
  Ref<Body> rigidbody2d;  // a kinematic one
  float distance = 10, maxSpeed = 5;
  Vec2 direction{1, 0};
  float timeSpentAccelerating = 0.75f;  // part of a journey in which it speeds up or slows down
  Ref<SceneObject> rotateTransform;     // a wheel
  float maxRotationSpeed = 100;         // degrees a second
  Ref<LineRenderer> track;              // drawn from end to end
  float trackSpritePadding = 0.5f;      // how much longer it is

  float JourneyTime() const { return 2 * distance / maxSpeed / (2 - timeSpentAccelerating); }
  float DistanceAfter(float seconds) const;  // from its start, there and back again
  void Move(float seconds);                  // towards where it is to be after the next physics step
  void OnCreated() override;
  DESCRIBE(MovingPlatform, (Component), rigidbody2d, distance, maxSpeed, direction, timeSpentAccelerating,
           rotateTransform, maxRotationSpeed, track, trackSpritePadding)

 private:
  Vec2 start{0};
};

class MovingPlatformsSystem final : public GameplaySystemBase {
 public:
  void OnGameplayStarted() override { platforms = FindAll<MovingPlatform>(); }
  void FixedUpdate(float fixedDeltaTime) override;
  void OnPaused(bool paused) override;

 private:
  std::vector<Ref<MovingPlatform>> platforms;
  float elapsed = 0;  // seconds
};

}  // namespace Talvero::Ottrel::Gameplay
