#include "gameplay/rendering-stack.h"

#include "engine/data/describe.h"

namespace Talvero::Ottrel::Gameplay {

REGISTER(RenderingStack)

}  // namespace Talvero::Ottrel::Gameplay
