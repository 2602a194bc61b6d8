#include "commons/Runtime/Engine/application-focus.h"

#include "engine/application.h"

namespace Talvero::Commons {

void ApplicationFocus::Initialize() {
  for (const auto& listener : listeners) {  // each by itself, so that one that fails stops no other
    Application::paused.Add(*this, [&listener] { listener->OnApplicationPause(true); });
    Application::resumed.Add(*this, [&listener] { listener->OnApplicationPause(false); });
    Application::quitting.Add(*this, [&listener] { listener->OnApplicationQuit(); });
  }
}

}  // namespace Talvero::Commons
