#include "commons/Runtime/Utilities/Quality/quality-level.h"

#include "engine/application.h"
#include "engine/data/describe.h"

namespace Talvero::Commons::inline Utilities::inline Quality {

REGISTER(QualityPresets)

QualityLevel EvaluateQualitySettings(int memoryMegabytes) {
  return memoryMegabytes <= 4096 ? QualityLevel::Low : QualityLevel::High;
}

void QualitySettingsController::Initialize() {
  level = EvaluateQualitySettings(Application::MemoryMegabytes());
  Application::SetQuality(int(level));  // the engine has the same levels
}

std::string_view QualitySettingsController::CurrentSettingsName() const {
  return Application::QualityLevels[Application::Quality()];
}

void QualitySettingsController::ToggleQualitySettings() {
  Application::SetQuality((Application::Quality() + 1) % Application::QualityLevels.size());
}

}  // namespace Talvero::Commons::inline Utilities::inline Quality
