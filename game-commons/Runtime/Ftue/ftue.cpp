#include "game-commons/Runtime/Ftue/ftue.h"

#include "engine/data/describe.h"
#include "engine/data/preferences.h"

namespace Talvero::Ottrel::Commons::inline Ftue {

constexpr std::string_view Stored = "FtueStep";

FtueStepProvider::FtueStepProvider() : current(Preferences::GetInt(Stored, 1)) {}
void FtueStepProvider::Reset(int step) { Preferences::SetInt(Stored, step); }

REGISTER(FtueAnalyticsDispatchContext)
REGISTER(RoomFtueConfiguration)

}  // namespace Talvero::Ottrel::Commons::inline Ftue
