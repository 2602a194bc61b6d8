#include "tests/coming-features.h"

namespace Talvero::Ottrel::Commons {

REGISTER(SerializableTimeSpan)
REGISTER(SingleTierQuestConfiguration)
REGISTER(TimedQuestConfiguration)
REGISTER(TimedQuestRewardTier)
REGISTER(TimedQuestsConfiguration)
REGISTER(TimedQuestSettings)
REGISTER(LoginQuestReward)
REGISTER(LoginQuestConfigurations)
REGISTER(LoginQuestsSettings)
REGISTER(AchievementReward)
REGISTER(AchievementConfiguration)
REGISTER(AchievementSettings)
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
