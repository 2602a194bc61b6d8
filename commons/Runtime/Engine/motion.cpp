/*
 * Turns and moves objects a little in each update, scaled by the frame's time, and shifts angles
 * out of unwanted ranges.
 */
#include "commons/Runtime/Engine/motion.h"

#include <cmath>

#include "engine/data/describe.h"
#include "engine/time.h"

namespace Talvero::Commons {

REGISTER(EulerRotateForever)
REGISTER(PositionTargeting)
REGISTER(RotationOffset)
REGISTER(YRotationConstraints)
REGISTER(SetPreferredYRotation)
REGISTER(AnimationCurveEase)

void EulerRotateForever::Update() {
  object->SetLocalEulerAngles(object->LocalEulerAngles() + RotationSpeed * Time::Delta());
}

void PositionTargeting::Update() {
  if (!TargetPosition) return;
  const Vec3 way = *TargetPosition - object->Position();
  const float length = glm::length(way), step = speed * Time::Delta();
  // The last step would overshoot, so the object lands exactly on the target. A length of 0 ends
  // here too, before the division below.
  if (length <= step) {
    object->SetPosition(*TargetPosition);
    TargetPosition.reset();
  } else {
    object->SetPosition(object->Position() + way * (step / length));
  }
}

float YRotationConstraints::GetPreferredYRotation(float inputRotation) const {
  // Brings the angle into 0 to 360 for the comparison: -90 gives -90 + 360 = 270. The offset is
  // added to the angle as it came in, which keeps its full turns.
  const float angle = inputRotation - 360 * std::floor(inputRotation / 360);
  for (const RotationOffset& offset : offsetRanges)
    if (offset.range.Contains(angle)) return inputRotation + offset.offset;
  return inputRotation;
}

void SetPreferredYRotation::Update() {
  Vec3 angles = object->LocalEulerAngles();
  angles.y = GetPreferredYRotation(angles.y);
  object->SetLocalEulerAngles(angles);
}

}  // namespace Talvero::Commons
