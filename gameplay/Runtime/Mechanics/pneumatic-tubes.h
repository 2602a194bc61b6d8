// Tubes suck things in at one end and blow them out at the other, one after the other.
#pragma once

#include "commons/names.h"
#include "engine/data/assets.h"
#include "engine/drawing/render.h"

namespace Talvero::Ottrel::Gameplay {

class PneumaticTube : public Component {
 public:
  std::vector<Vec2> path;                // in its object's space
  std::vector<Ref<LineRenderer>> looks;  // are drawn along it, and bulge where something goes through
  Ref<SceneObject> mouth, exitPoint;     // are put at its ends, with their x axis to the outside
  EffectName passVfx;                    // where something goes in or comes out
  float exitVelocity = 12, exitConeAngle = 30;
  float captureDuration = 0.3f, queueDuration = 0.8f;  // seconds: on the way to the mouth, and through the tube
  Curve captureMovementCurve = Curve::Linear(0, 1), captureScaleCurve = Curve::Linear(1, 0.2f);
  float bulgePower = 0.4f, lerpSpeed = 10;

  void ShowLoad(float travelled, bool othersWait);  // 0..1 of the way
  void OnCreated() override;
  void Update() override;
  DESCRIBE(PneumaticTube, (Component), path, looks, mouth, exitPoint, passVfx, exitVelocity, exitConeAngle,
           captureDuration, queueDuration, captureMovementCurve, captureScaleCurve, bulgePower, lerpSpeed)

 private:
  struct Bulge {
    float place = 0, size = 0, target = 0;
  };
  Bulge travelling, waiting;
};

// Beside the collider of what no tube takes in.
class CannotBeSucked : public Component {
 public:
  DESCRIBE(CannotBeSucked, (Component))
};

}  // namespace Talvero::Ottrel::Gameplay
