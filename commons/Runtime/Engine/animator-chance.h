// So that many of one kind don't move in step.
#pragma once

#include "commons/talvero.h"
#include "engine/scene/animation.h"

namespace Talvero::Commons {

// The animator begins anywhere in its first state.
class AnimationStartRandomizer : public Component {
 public:
  Ref<Animator> animator;
  void OnStart() override;
  DESCRIBE(AnimationStartRandomizer, (Component), animator)
};

// Such as the speed of a state.
class SetRandomAnimatorFloat : public Component {
 public:
  Ref<Animator> animator;
  std::string parameterName;
  float minValue = 0, maxValue = 1;
  void OnStart() override;
  DESCRIBE(SetRandomAnimatorFloat, (Component), animator, parameterName, minValue, maxValue)
};

}  // namespace Talvero::Commons
