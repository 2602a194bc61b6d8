// Nobody collects crash reports on this platform: when the game crashes, it tells where it was on standard error.
#pragma once

#include <map>

#include "commons/Runtime/CrashReports/crash-report-keys.h"
#include "engine/container.h"

namespace Talvero::Platform {

class CrashReports final : public virtual Service, public Commons::ICrashReportKeySetter, public IInitializable {
 public:
  void Initialize() override;
  void SetKey(std::string_view key, std::string_view value) override;

 private:
  std::map<std::string, std::string, std::less<>> keys;
};

}  // namespace Talvero::Platform
