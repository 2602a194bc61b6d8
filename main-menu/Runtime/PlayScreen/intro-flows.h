// What may take over the menu as it opens: each flow is asked when its turn comes.
#pragma once

#include "commons/talvero.h"
#include "engine/container.h"
#include "engine/data/assets.h"
#include "game-commons/Runtime/GameFeatures/game-features.h"
#include "main-menu/Runtime/Ftue/ftue-flows.h"

namespace Talvero::Ottrel::MainMenu {

struct IPlayScreenIntroFlow {
  virtual bool ShouldShow() const = 0;
  virtual Task<> Show() = 0;  // done when it is over
};

struct PlayScreenIntroFlowPriority {
  std::string Type;         // "ResumeRunFlow"
  bool Interrupts = false;  // once it has been shown, no other one is
  DESCRIBE(PlayScreenIntroFlowPriority, (), Type, Interrupts)
};

class PlayScreenSettings : public Settings, public IGameFeatureSettings {
 public:
  std::vector<PlayScreenIntroFlowPriority> introFlowPriorities;  // the first one first; flows not named here come last
  std::vector<PlayScreenFtueFlow> ftueFlows;                     // the first one that is due is shown
  std::vector<GameFeatureUnlock> featureUnlocks;                 // what isn't named here is there from the start
  const std::vector<GameFeatureUnlock>& FeatureUnlocks() const override { return featureUnlocks; }
  DESCRIBE(PlayScreenSettings, (), introFlowPriorities, ftueFlows, featureUnlocks)
};

class IntroFlows final : public virtual Service {
 public:
  Task<> RunAsync();

 private:
  // Its place among the priorities; their number when it isn't one of them.
  size_t PlaceOf(const IPlayScreenIntroFlow& flow) const;

  NeedsAll<IPlayScreenIntroFlow> flows;
  Needs<PlayScreenSettings> settings;
};

struct IntroFlowBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Ottrel::MainMenu
