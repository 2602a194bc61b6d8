// Balls, what throws them onto the board and what takes them off it.
#pragma once

#include "commons/talvero.h"
#include "engine/drawing/render.h"
#include "engine/physics/physics.h"
#include "engine/scene/animation.h"

namespace Talvero::Ottrel::Gameplay {

class PlinkoBall : public Component {
 public:
  Ref<Body> ballBody;
  Ref<SpriteRenderer> paint;
  Ref<TrailRenderer> trail;
  float seconds = 0;  // since it was launched
  int pushes = 0;     // because it lay still

  void Paint(Color color);
  void FixedUpdate() override;
  DESCRIBE(PlinkoBall, (Component), ballBody, paint, trail)

 private:
  float still = 0;  // seconds
};

// Swings from side to side.
class PlinkoLaunchArea : public Component {
 public:
  Ref<SceneObject> launcherVisuals;
  Ref<Animator> animator;  // "Shoot"
  float angleRange = 150, angularSpeed = 90;
  float radius = 2;  // from its middle, where balls appear
  bool AllowMovement = true;

  void SetActive(bool on);  // otherwise it points straight down, and isn't seen
  Vec2 GetLaunchDirection() const { return Rotated({0, -1}, angle); }
  void LateUpdate() override;
  DESCRIBE(PlinkoLaunchArea, (Component), launcherVisuals, animator, angleRange, angularSpeed, radius)

 private:
  bool active = true;
  float angle = 0, direction = 1;  // 0: straight down
};

// A ball that gets here is lost, and brings nothing.
class PlinkoBallKillZone : public Component {
 public:
  Ref<BoxCollider> killZoneCollider;
  void OnTriggerEnter(Collider& other) override;
  DESCRIBE(PlinkoBallKillZone, (Component), killZoneCollider)
};
struct PlinkoBallKillContext {
  Ref<PlinkoBall> Ball;
};

// --- from the player's store to the board

struct PlinkoLoadedBall {
  bool DeductFromResources = true;  // it costs the player one of his balls
};
struct PlinkoLoadedBallsContext {
  std::vector<PlinkoLoadedBall> LoadedBalls;  // for the next wave
  int MinimumLoad = 0;                        // of a wave, if the player has so many
};

struct PlinkoBallLaunchContext {
  float DelayUntilLaunch = 0;  // seconds
};
struct PlinkoBallLaunchQueue {
  std::vector<PlinkoBallLaunchContext> Balls;
};

struct ActivePlinkoBalls {
  std::vector<Ref<PlinkoBall>> Balls;  // that are on the board
};

}  // namespace Talvero::Ottrel::Gameplay
