// Lets all packages use the engine's names as their own.
#pragma once

namespace Engine {}

namespace Talvero {
using namespace ::Engine;
}
