// Modifiers that make more of explosions, and more of them.
#pragma once

#include "gameplay/gameplay.h"

namespace Talvero::Ottrel::Gameplay {}  // namespace Talvero::Ottrel::Gameplay
