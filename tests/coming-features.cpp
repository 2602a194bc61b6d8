#include "tests/coming-features.h"

namespace Talvero::Ottrel::Commons {

REGISTER(GameplayEventConfiguration)
REGISTER(DailyGameplayEventRewards)
REGISTER(DailyGameplayEventScaling)
REGISTER(DailyGameplayEventConfiguration)
REGISTER(DeathAlleyEventConfiguration)
REGISTER(DeathAlleyStage)
REGISTER(DeathAlleyStages)

}  // namespace Talvero::Ottrel::Commons
