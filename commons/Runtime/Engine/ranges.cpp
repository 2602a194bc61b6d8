#include "commons/Runtime/Engine/ranges.h"

#include "commons/Runtime/Utilities/Numerics/random.h"
#include "engine/data/describe.h"

namespace Talvero::Commons {

[[maybe_unused]] static const bool rangesAreRegistered = [] {
  Description::RegisterPlain(__FILE__, "Min, Max", &IntRange::Min, &IntRange::Max);
  Description::RegisterPlain(__FILE__, "Min, Max", &FloatRange::Min, &FloatRange::Max);
  return true;
}();

float FloatRange::Random(Utilities::IRandom& random) const { return random.Next(Min, Max); }

}  // namespace Talvero::Commons
