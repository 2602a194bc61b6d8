/*
 * Describes both kinds of range by their bounds, Min before Max as in the short form, and draws
 * random numbers from them.
 */
#include "commons/Runtime/Engine/ranges.h"

#include "commons/Runtime/Utilities/Numerics/random.h"
#include "engine/data/describe.h"

namespace Talvero::Commons {

REGISTER_PLAIN("Min, Max", &IntRange::Min, &IntRange::Max)
REGISTER_PLAIN("Min, Max", &FloatRange::Min, &FloatRange::Max)

float FloatRange::Random(Utilities::IRandom& random) const { return random.Next(Min, Max); }

}  // namespace Talvero::Commons
