#include "gameplay/rendering-stack.h"

#include "engine/describe.h"

namespace Talvero::Ottrel::Gameplay {

REGISTER(RenderingStack)

}  // namespace Talvero::Ottrel::Gameplay
