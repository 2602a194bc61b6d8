#include "game-commons/Runtime/Runs/active-run.h"

namespace Talvero::Ottrel::Commons::inline Runs {

int ActiveRun::GetSkillPoolDrawCount(SkillPool pool) const {
  const auto found = SkillDrawCounts.find(pool);
  return found == SkillDrawCounts.end() ? 0 : found->second;
}

REGISTER(PendingRevive)
REGISTER(ReviveHistory)
REGISTER(HealthContext)
REGISTER(SkillPoint)
REGISTER(RunSeedState)
REGISTER(WorldSeed)
REGISTER(RunSeedStates)
REGISTER(ActiveRun)

}  // namespace Talvero::Ottrel::Commons::inline Runs
