#include "game-commons/Runtime/Score/score-configuration.h"

#include "engine/data/describe.h"

namespace Talvero::Ottrel::Commons {
REGISTER(ScoreConfiguration)
}
