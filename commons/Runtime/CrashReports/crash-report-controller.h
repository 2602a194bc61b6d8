// Every crash report tells whose game it was, and which session analytics know it as.
#pragma once

#include "commons/Runtime/Analytics/cloud-events.h"
#include "commons/Runtime/Bootstrap/cloud-services.h"
#include "commons/Runtime/CrashReports/crash-report-keys.h"
#include "commons/Runtime/Engine/local-id.h"

namespace Talvero::Commons {

// Once cloud services are up, sets the player's id and the environment at once, and the session's
// id when analytics has answered. Nobody waits for that answer, so a report made in between may
// lack the session; if asking fails, a warning is logged and the other keys stay.
class CrashReportController final : public virtual Service, public ICloudInitializationListener {
 public:
  void OnCloudServicesInitialized() override {
    crashReports->SetKey("user_id", localId->Get());
    crashReports->SetKey("environment", "release");
    TellSessionAsync();
  }

 private:
  Task<> TellSessionAsync() {
    try {
      crashReports->SetKey("start_session_id", std::to_string(co_await analytics->GetSessionIdAsync()));
    } catch (const std::exception& problem) {
      Log::Warning("Crash reports don't know the session: {}", problem.what());
    }
  }

  Needs<ICrashReportKeySetter> crashReports;
  Needs<ILocalIdProvider> localId;
  Needs<ICloudAnalyticsController> analytics;
};

}  // namespace Talvero::Commons
