// Some skills kill at once: enemies, or the balloons that hold blocks.
#pragma once

#include "commons/Runtime/Gameplay/gameplay-systems.h"

namespace Talvero::Ottrel::Gameplay {

// While it is set, those whose time has come live on.
class InstaKillSystem;
class InstaKillSystemBlocker final : public GameplaySystemBlocker<InstaKillSystem> {};

}  // namespace Talvero::Ottrel::Gameplay
