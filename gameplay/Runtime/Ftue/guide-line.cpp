#include "gameplay/Runtime/Ftue/guide-line.h"

#include "gameplay/announce.h"

namespace Talvero::Ottrel::Gameplay {

// Nobody needs help here.
class NoGuideLine final : public virtual Service, public IGuideLineEvaluator {};

ROOM_SERVICES(NoGuideLine)

}  // namespace Talvero::Ottrel::Gameplay
