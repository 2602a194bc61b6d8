// Lets each package use the names of those below it as its own.
#pragma once

namespace Engine {}

namespace Talvero {

using namespace ::Engine;

namespace Commons {}
namespace UI {}
namespace Metagame::Commons {}
namespace Ottrel::Commons {}

namespace Metagame {
using namespace ::Talvero::Commons;
using namespace UI;
using namespace Commons;
}  // namespace Metagame

namespace Platform {
using namespace ::Talvero::Commons;
using namespace UI;
using namespace Metagame;
using namespace Metagame::Commons;
}  // namespace Platform

namespace Ottrel {
using namespace ::Talvero::Commons;
using namespace UI;
using namespace Metagame;
using namespace Metagame::Commons;
using namespace Commons;
}  // namespace Ottrel

}  // namespace Talvero
