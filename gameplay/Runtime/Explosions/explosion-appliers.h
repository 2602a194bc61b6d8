// Abilities that blow up and dig.
#pragma once

#include "gameplay/gameplay.h"

namespace Talvero::Ottrel::Gameplay {}  // namespace Talvero::Ottrel::Gameplay
