#include "commons/Runtime/News/news.h"

#include "engine/data/describe.h"

namespace Talvero::Commons {

REGISTER(RewardReceived)

}  // namespace Talvero::Commons
