/*
 * On start, one component plays the animator's current state from a random point, and the other
 * sets a named parameter to a random value between its limits.
 */
#include "commons/Runtime/Engine/animator-chance.h"

#include "engine/data/describe.h"
#include "engine/random.h"

namespace Talvero::Commons {

REGISTER(AnimationStartRandomizer)
REGISTER(SetRandomAnimatorFloat)

void AnimationStartRandomizer::OnStart() { animator->Play(animator->State(), Random::ForShow().Value()); }

void SetRandomAnimatorFloat::OnStart() {
  if (animator) animator->SetFloat(parameterName, Random::ForShow().Range(minValue, maxValue));
}

}  // namespace Talvero::Commons
