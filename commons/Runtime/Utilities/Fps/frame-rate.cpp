#include "commons/Runtime/Utilities/Fps/frame-rate.h"

#include "engine/application.h"
#include "engine/data/describe.h"
#include "engine/time.h"
#include "engine/window.h"

namespace Talvero::Commons::inline Utilities::inline Fps {

REGISTER(FPSSamplerSettings)

void FpsController::StepFps() {
  currentStep = (currentStep + 1) % FpsSteps.size();
  Window::SetFrameRate(GetCurrentFps());
}

void FpsController::ResetPreferredFrameRate() {
  if (Application::MemoryMegabytes() <= 2048) currentStep = 0;
  Window::SetFrameRate(GetCurrentFps());
}

Task<> AndroidApplicationFocusFpsHelper::Reset() {
  co_await NextFrame();
  rate->ResetPreferredFrameRate();
}

void AndroidFpsHelper::SetPreferredFrameRate(int fps) { Window::SetRefreshRate(static_cast<float>(fps)); }

int FPSProvider::Current() const { return deltaTime > 0 ? RoundToInt(1 / deltaTime) : 0; }

void FPSProvider::Tick() { deltaTime += (Time::UnscaledDelta() - deltaTime) * 0.1f; }

void FPSSampler::Tick() {
  const int reading = provider->Current();
  accumulatedFps = reading;
  if (settings->sampleRate == 0) return;
  accumulatedTime += Time::Delta();
  if (accumulatedTime <= settings->sampleRate) return;
  accumulatedTime = 0;
  totalFps += reading;
  ++sampleCount;
}

}  // namespace Talvero::Commons::inline Utilities::inline Fps
