/*
 * Registers the two configuration record classes, the base before the derived.
 */
#include "commons/Runtime/RemoteConfigs/remote-config.h"

namespace Talvero::Commons::inline RemoteConfigs {

REGISTER(RemoteConfigBase)
REGISTER(AbTestConfig)

}  // namespace Talvero::Commons::inline RemoteConfigs
