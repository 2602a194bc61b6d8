#include "game-commons/Runtime/Power/power-scale-configuration.h"

#include "engine/describe.h"

namespace Talvero::Ottrel::Commons {
REGISTER(PowerScaleConfiguration)
}
