// Does what has to be done before the player can play, step by step, and tells the makers how far it came.
#pragma once

#include "commons/Runtime/Bootstrap/loading-steps.h"
#include "commons/Runtime/CrashReports/crash-report-keys.h"
#include "commons/Runtime/News/news.h"
#include "commons/Runtime/Utilities/loading-timer.h"
#include "commons/Runtime/Utilities/strings.h"
#include "engine/log.h"

namespace Talvero::Ottrel::MainMenu {

void TellFailedStart();  // to the player, who can do nothing but quit then

class SplashSteps final : public virtual Service {
 public:
  // Never fails. When a step does, none of the others is begun, and the player is told.
  Task<> RunAsync() {
    const int total = timer->StartTracking();
    try {
      for (const auto& step : preloadSteps) {
        const std::string name = Begin(*step);
        news->Tell(LoadingStep{name, "start"});
        co_await Timed(step->ProcessAsync(), step->Description());
        End(name);
      }
      for (const auto& step : loadingSteps) {
        const std::string name = Begin(*step);
        crashReports->SetKey("load_" + name, "start");
        co_await Timed(step->LoadAsync(), step->Description());
        End(name);
      }
      crashReports->SetKey("login", "true");
      news->Tell(LoginComplete{true, timer->FinishTracking("Total load time", total)});
      co_await next->ResolveAsync();
    } catch (...) {
      crashReports->SetKey("login", "false");
      news->Tell(LoginComplete{false, timer->FinishTracking("Total load time", total)});
      Log::Caught("the start of the game");
      TellFailedStart();
    }
  }

 private:
  template <class TStep>
  std::string Begin(const TStep& step) const {
    const std::string name = StringUtility::ToSnakeCase(SimpleNameOf(typeid(step)));
    crashReports->SetKey("loading_step", name + "_start");
    return name;
  }
  Task<> Timed(Task<> work, std::string description) const {
    const int token = timer->StartTracking();
    co_await work;
    timer->FinishTracking("Load time for step " + description, token);
  }
  void End(const std::string& name) const {
    crashReports->SetKey("loading_step", name + "_end");
    news->Tell(LoadingStep{name, "end"});
  }

  NeedsAll<IPreloadStep> preloadSteps;
  NeedsAll<ILoadingStep> loadingSteps;
  Needs<IPostSplashResolver> next;
  Needs<News> news;
  Needs<ICrashReportKeySetter> crashReports;
  Needs<LoadingTimer> timer;
};

}  // namespace Talvero::Ottrel::MainMenu
