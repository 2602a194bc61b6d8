/*
 * Registers the settings class that holds the attack power curve.
 */
#include "game-commons/Runtime/Power/power-scale-configuration.h"

#include "engine/data/describe.h"

namespace Talvero::Ottrel::Commons {
REGISTER(PowerScaleConfiguration)
}
