#include "commons/Runtime/News/news.h"

#include "engine/describe.h"

namespace Talvero::Commons {

REGISTER(RewardReceived)

}  // namespace Talvero::Commons
