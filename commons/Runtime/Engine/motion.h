// Objects that turn or travel by themselves.
#pragma once

#include <optional>

#include "commons/Runtime/Engine/ranges.h"
#include "engine/data/curve.h"
#include "engine/scene/scene.h"

namespace Talvero::Commons {

class EulerRotateForever : public Component {
 public:
  Vec3 RotationSpeed{0};  // degrees a second about its own axes
  void Update() override;
  DESCRIBE(EulerRotateForever, (Component), RotationSpeed)
};

// Goes straight to its target, and forgets it there.
class PositionTargeting : public Component {
 public:
  float speed = 10;
  std::optional<Vec3> TargetPosition;
  void Update() override;
  DESCRIBE(PositionTargeting, (Component), speed, TargetPosition)
};

// Angles at which a thing that flips like a card must not rest, and how much further it turns instead.
struct RotationOffset {
  FloatRange range;  // degrees from 0 to 360
  float offset = 0;
  DESCRIBE(RotationOffset, (), range, offset)
};

class YRotationConstraints : public Component {
 public:
  std::vector<RotationOffset> offsetRanges;  // the first that fits counts
  float GetPreferredYRotation(float inputRotation) const;
  DESCRIBE(YRotationConstraints, (Component), offsetRanges)
};

class SetPreferredYRotation : public YRotationConstraints {
 public:
  void Update() override;
  DESCRIBE(SetPreferredYRotation, (YRotationConstraints))
};

// A way of moving that was drawn as a curve; engine/scene/animation.h has those that everybody knows.
struct AnimationCurveEase {
  Curve curve;
  float Evaluate(float t) const { return curve(t); }
  DESCRIBE(AnimationCurveEase, (), curve)
};

}  // namespace Talvero::Commons
