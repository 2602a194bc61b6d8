// Some skills kill at once: enemies, or the balloons that hold blocks.
#pragma once

#include "commons/Runtime/Gameplay/gameplay-systems.h"

namespace Talvero::Ottrel::Gameplay {

// While it is set, nothing is killed; what is due then dies afterwards.
class InstaKillSystem;
class InstaKillSystemBlocker final : public GameplaySystemBlocker<InstaKillSystem> {};

}  // namespace Talvero::Ottrel::Gameplay
