/*
 * Registers the component that marks each copy with its factory's key.
 */
#include "commons/Runtime/Engine/object-factory.h"

#include "engine/data/describe.h"

namespace Talvero::Commons {

REGISTER(SpawnSource)

}  // namespace Talvero::Commons
