// Leads new players through the menu: a flow points at one thing after the other and lets nothing else be tapped. Each
// run opens one new thing, so only one flow goes on at a time. `play-screen-settings` has them all.
#pragma once

#include "commons/Runtime/PlayerResources/player-resources.h"
#include "commons/Runtime/Rewards/rewards.h"
#include "commons/Runtime/Utilities/Timer/timers.h"
#include "game-commons/Runtime/Ftue/ftue.h"
#include "game-commons/Runtime/GameFeatures/game-features.h"
#include "main-menu/Runtime/Ftue/ftue-conditions.h"
#include "main-menu/Runtime/Ftue/menu-reports.h"
#include "ui/ui-factory.h"

namespace Talvero::Ottrel::MainMenu {

struct PlayScreenFtueStep {
  std::string Id;
  std::string TargetId;                           // of the HighlightTarget that the player is to tap
  std::string Instructions;                       // what he reads meanwhile
  std::shared_ptr<IFtueCondition> Condition;      // none: he always has to
  std::vector<ResourceAmount> RequiredResources;  // he is given what he lacks of them
  const PresenterClass* OpensView = nullptr;      // he is left alone there, until he closes it
  std::vector<FtueAnalyticsDispatchContext> AnalyticsDispatches;
  float Delay = 0;  // seconds in which he may first look at what his last tap has done
  DESCRIBE(PlayScreenFtueStep, (), Id, TargetId, Instructions, Condition, RequiredResources, OpensView,
           AnalyticsDispatches, Delay)
};

struct PlayScreenFtueFlow {
  TutorialFlag FlowId;           // set when all steps are done: then the flow is over for good
  bool IgnoreSeenFlag = false;   // or begins again each time
  bool IgnoreActiveRun = false;  // a run that could be gone on with is given up
  std::vector<FtueConditionGroup> ConditionGroups;
  std::vector<PlayScreenFtueStep> Steps;
  std::vector<GameFeatureName> ShownFeatureUnlocks;  // celebrated first
  // Until the menu opens again.
  std::vector<GameFeatureName> TemporarilyLockedFeatures, TemporarilyHiddenFeatures;
  DESCRIBE(PlayScreenFtueFlow, (), FlowId, IgnoreSeenFlag, IgnoreActiveRun, ConditionGroups, Steps, ShownFeatureUnlocks,
           TemporarilyLockedFeatures, TemporarilyHiddenFeatures)
};

struct FtueFlowBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Ottrel::MainMenu
