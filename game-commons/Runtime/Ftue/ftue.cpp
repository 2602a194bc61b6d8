#include "game-commons/Runtime/Ftue/ftue.h"

#include "engine/describe.h"
#include "engine/preferences.h"

namespace Talvero::Ottrel::Commons::inline Ftue {

void FtueStepProvider::Reset(int step) { Preferences::SetInt("FtueStep", step); }

REGISTER(FtueAnalyticsDispatchContext)
REGISTER(RoomFtueConfiguration)

}  // namespace Talvero::Ottrel::Commons::inline Ftue
