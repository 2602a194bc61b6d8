// Bodies that are driven for a while, not quite straight: heroes with a jet.
#pragma once

#include "gameplay/gameplay.h"

namespace Talvero::Ottrel::Gameplay {}  // namespace Talvero::Ottrel::Gameplay
