// The way into the rooms of a run, and out of them: each room is a scene of its own.
#pragma once

#include "commons/Runtime/CrashReports/crash-report-keys.h"
#include "commons/Runtime/Engine/scene-loader.h"
#include "commons/Runtime/Utilities/loading-timer.h"
#include "game-commons/Runtime/Runs/play-run-handler.h"
#include "gameplay/Runtime/Rooms/room-builder.h"

namespace Talvero::Ottrel::Gameplay {

class RunLoader final : public virtual Service, public IRunLoader {
 public:
  Task<> LoadRunAsync(Load load) override;
  Task<> UnloadRunAsync(bool win) override;

 private:
  const std::weak_ptr<Scope> root = Arguments::Innermost().scope.weak_from_this();
  Needs<ISceneLoader> scenes;
  Needs<RoomBuilder> builder;
  Needs<LoadingTimer> loadingTimer;
  NeedsAll<ICrashReportKeySetter> crashReports;
};

// What runs need in the scope of the whole game.
struct RootGameplayBindings {
  static void Configure(Builder& builder);
};

}  // namespace Talvero::Ottrel::Gameplay
