#include "commons/Runtime/Engine/object-factory.h"

#include "engine/describe.h"

namespace Talvero::Commons {

REGISTER(SpawnSource)

}  // namespace Talvero::Commons
