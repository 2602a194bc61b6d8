#include "game-commons/Runtime/Score/score-configuration.h"

#include "engine/describe.h"

namespace Talvero::Ottrel::Commons {
REGISTER(ScoreConfiguration)
}
