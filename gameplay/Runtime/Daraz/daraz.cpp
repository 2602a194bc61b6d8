#include "gameplay/Runtime/Daraz/daraz.h"

#include "engine/data/describe.h"
#include "gameplay/Runtime/Health/daraz-status.h"
#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

// A band from one thing to another, and on to a third: the launcher's rubber.
class RubberBand : public Component {
 public:
  Ref<SceneObject> from, through, to;
  Ref<LineRenderer> line;
  void LateUpdate() override;
  DESCRIBE(RubberBand, (Component), from, through, to, line)
};

void Daraz::SetPowerAndAim(float power, Vec2 direction, bool aiming) {
  if (aiming) {
    releasing = false;
    priming = true;
    lastAimPower = power;
    lastAimAngle = AngleOf(direction) / 90;
    SetDragBasedOnPower(power);
    SetAim(lastAimAngle);
  } else if (std::exchange(priming, false)) {
    releasing = true;
    animationTimer = 0;
    animationTime = slingshotCurves.PowerToAnimationTimeCurve(power);
  }
}

void Daraz::Update() {
  if (!releasing) return;
  const float t = animationTime > 0 ? Clamp01(animationTimer / animationTime) : 1, power = Clamp01(lastAimPower);
  const DarazCurves& curves = slingshotCurves;
  SetDragBasedOnPower(lastAimPower * (1 - std::lerp(curves.DragMinCurve(t), curves.DragMaxCurve(t), power)));
  SetAim(lastAimAngle * (1 - std::lerp(curves.RotationResetCurveMin(t), curves.RotationResetCurveMax(t), power)));

  animationTimer += Time::Delta();
  if (animationTimer < animationTime) return;
  releasing = false;
  SetDragBasedOnPower(0);
  SetAim(0);
}

void Daraz::SetDragBasedOnPower(float power) {
  const Vec2 up = Rotated(Vec2(0, 1), dragTransform->LocalRotation());
  dragTransform->SetLocalPosition(startPosition + Vec3(up * dragDistanceCurve(power), 0));
}

void Daraz::SetAim(float angle) { rotatorTransform->SetRotation(rotatorRotationCurve(angle)); }

void RubberBand::LateUpdate() {
  line->points.resize(3);
  line->points[0] = Flat(from->Position());
  line->points[1] = Flat(through->Position());
  line->points[2] = Flat(to->Position());
}

REGISTER(DarazCurves)
REGISTER(Daraz)
REGISTER(RubberBand)
REGISTER(DarazGameplaySettings)

ROOM_CONTEXTS(DarazContext, ActiveAimContext)

}  // namespace Talvero::Ottrel::Gameplay
