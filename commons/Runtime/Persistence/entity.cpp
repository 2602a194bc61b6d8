#include "commons/Runtime/Persistence/entity.h"

#include "engine/describe.h"

namespace Talvero::Commons::Persistence {

REGISTER(CompositeId<std::string, std::string>)

}  // namespace Talvero::Commons::Persistence
