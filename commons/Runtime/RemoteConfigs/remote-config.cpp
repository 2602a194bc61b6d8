#include "commons/Runtime/RemoteConfigs/remote-config.h"

namespace Talvero::Commons::RemoteConfigs {

REGISTER(RemoteConfigBase)
REGISTER(AbTestConfig)

}  // namespace Talvero::Commons::RemoteConfigs
