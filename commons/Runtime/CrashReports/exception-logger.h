// Hears of what went wrong though the game went on.
#pragma once

#include <string_view>

namespace Talvero::Commons {

struct IExceptionLogger {
  virtual void LogException(std::string_view what) = 0;
};

}  // namespace Talvero::Commons
