#include "gameplay/Runtime/Enemies/enemy-settings.h"

#include "engine/data/describe.h"

namespace Talvero::Ottrel::Gameplay {

REGISTER(EnemySplatterRange)
REGISTER(EnemyExplosionFuseSettings)
REGISTER(EnemyExplosionSettings)
REGISTER(EnemySettings)

}  // namespace Talvero::Ottrel::Gameplay
