// Writes the last overlays that were opened into crash reports.
#pragma once

#include <deque>

#include "commons/Runtime/CrashReports/crash-report-keys.h"
#include "engine/container.h"

namespace Talvero::UI {

struct IRotatingOverlayLogger {
  virtual void AddToLog(std::string value) = 0;
};

// One for all scenes.
class RotatingOverlayLogger final : public virtual Service, public IRotatingOverlayLogger {
 public:
  static constexpr size_t ScreensToLog = 10;
  void AddToLog(std::string value) override;

 private:
  std::deque<std::string> log;  // the newest first
  Needs<Commons::ICrashReportKeySetter> crashReports;
};

}  // namespace Talvero::UI
