// Lets gameplay use the names of all packages below it as its own.
#pragma once

#include "commons/talvero.h"

namespace Talvero::Commons {}
namespace Talvero::UI {}
namespace Talvero::Ottrel::Commons {}

namespace Talvero::Ottrel::Gameplay {
using namespace ::Talvero::Commons;
using namespace ::Talvero::UI;
using namespace ::Talvero::Ottrel::Commons;
}  // namespace Talvero::Ottrel::Gameplay
