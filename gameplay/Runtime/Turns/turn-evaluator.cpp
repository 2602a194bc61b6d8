#include "gameplay/Runtime/Turns/turn-evaluator.h"

#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

ROOM_SERVICES(TurnEvaluator)

}  // namespace Talvero::Ottrel::Gameplay
