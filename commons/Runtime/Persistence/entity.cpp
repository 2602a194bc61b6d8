#include "commons/Runtime/Persistence/entity.h"

#include "engine/data/describe.h"

namespace Talvero::Commons::inline Persistence {

REGISTER(CompositeId<std::string, std::string>)

}  // namespace Talvero::Commons::inline Persistence
