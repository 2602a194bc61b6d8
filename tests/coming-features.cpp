#include "tests/coming-features.h"

namespace Talvero::Ottrel::Commons {

REGISTER(GameplayEventConfiguration)
REGISTER(DailyGameplayEventRewards)
REGISTER(DailyGameplayEventScaling)
REGISTER(DailyGameplayEventConfiguration)
REGISTER(DeathAlleyEventConfiguration)
REGISTER(PlinkoEventConfiguration)
REGISTER(DeathAlleyStage)
REGISTER(DeathAlleyStages)
REGISTER(PlinkoTubeConfiguration)
REGISTER(SmallBumperRewardConfiguration)
REGISTER(BumperRewardEntry)
REGISTER(LargeBumperRewardConfiguration)
REGISTER(PlinkoLayoutConfiguration)

}  // namespace Talvero::Ottrel::Commons
