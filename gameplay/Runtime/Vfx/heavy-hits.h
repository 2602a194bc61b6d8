// What is heavy, is felt: when a thrown hero first hits something hard, the room trembles and time holds its breath.
#pragma once

#include "gameplay/gameplay.h"

namespace Talvero::Ottrel::Gameplay {}  // namespace Talvero::Ottrel::Gameplay
