#include "metagame/Runtime/Commons/Resources/resource-settings.h"

#include "engine/data/describe.h"

namespace Talvero::Metagame::Commons::inline Resources {

REGISTER(ResourceSettings)

}  // namespace Talvero::Metagame::Commons::inline Resources
