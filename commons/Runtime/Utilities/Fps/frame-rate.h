// How many frames a second the game wants to show, and how many it does show.
#pragma once

#include "commons/Runtime/Engine/application-focus.h"
#include "engine/data/assets.h"

namespace Talvero::Commons::inline Utilities::inline Fps {

// --- wanted

struct IFpsController {
  virtual int GetCurrentFps() const = 0;
  virtual void StepFps() = 0;  // to the next of the rates there are
  virtual void ResetPreferredFrameRate() = 0;
};

class FpsController final : public virtual Service, public IFpsController, public IPostStartable {
 public:
  int GetCurrentFps() const override { return FpsSteps[currentStep]; }
  void StepFps() override;
  void ResetPreferredFrameRate() override;
  void PostStart() override { ResetPreferredFrameRate(); }

 private:
  static constexpr std::array FpsSteps{60};
  size_t currentStep = 0;
};

// For phones, which may forget the rate while the game is put away. A desktop doesn't: no scope has it.
class AndroidApplicationFocusFpsHelper final : public virtual Service, public IApplicationFocusListener {
 public:
  void OnApplicationPause(bool isPaused) override {
    if (!isPaused) Reset();
  }
  void OnApplicationQuit() override {}

 private:
  Task<> Reset();
  Needs<IFpsController> rate;
};

namespace AndroidFpsHelper {
void SetPreferredFrameRate(int fps);  // of the screen itself
}

// --- shown, in scenes that want to know

class FPSProvider final : public virtual Service, public ITickable {
 public:
  int Current() const;  // smoothed; 0 before the first frame
  void Tick() override;

 private:
  float deltaTime = 0;  // smoothed
};

class FPSSamplerSettings : public Settings {
 public:
  int sampleRate = 1;  // seconds of game time between samples; 0: none are taken
  DESCRIBE(FPSSamplerSettings, (), sampleRate)
};

class FPSSampler final : public virtual Service, public ITickable {
 public:
  float AccumulatedFps() const { return accumulatedFps; }                                      // the latest reading
  int64_t SnapShottedAverage() const { return sampleCount > 0 ? totalFps / sampleCount : 0; }  // of all samples
  void Tick() override;

 private:
  Needs<FPSProvider> provider;
  Needs<FPSSamplerSettings> settings;
  float accumulatedFps = 0;
  float accumulatedTime = 0;  // since the last sample
  int64_t totalFps = 0;
  int sampleCount = 0;
};

struct GameplayFpsBindings {
  static void Configure(Builder& builder) {
    builder.Register<FPSProvider>();
    builder.Register<FPSSampler>();
  }
};

}  // namespace Talvero::Commons::inline Utilities::inline Fps
