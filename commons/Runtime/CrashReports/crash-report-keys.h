// What a crash report tells of the moments before.
#pragma once

#include <string_view>

#include "commons/talvero.h"

namespace Talvero::Commons {

struct ICrashReportKeySetter {
  virtual void SetKey(std::string_view key, std::string_view value) = 0;  // in place of the value it had
};

}  // namespace Talvero::Commons
