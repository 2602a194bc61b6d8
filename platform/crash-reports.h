// Nobody collects crash reports on this platform: when the game crashes, it tells where it was on standard error.
#pragma once

#include <deque>
#include <map>

#include "commons/Runtime/CrashReports/crash-report-keys.h"
#include "commons/Runtime/CrashReports/exception-logger.h"
#include "engine/container.h"

namespace Talvero::Platform {

class CrashReports final : public virtual Service,
                           public ICrashReportKeySetter,
                           public IExceptionLogger,
                           public IInitializable {
 public:
  void Initialize() override;
  void SetKey(std::string_view key, std::string_view value) override;
  void LogException(std::string_view what) override;

 private:
  void Write() const;
  std::map<std::string, std::string, std::less<>> keys;
  std::deque<std::string> caught;  // the last errors that the game went on after
};

}  // namespace Talvero::Platform
