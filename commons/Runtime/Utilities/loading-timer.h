// How long loading takes, for developers and analytics.
#pragma once

#include <map>

#include "commons/talvero.h"
#include "engine/container.h"
#include "engine/time.h"

namespace Talvero::Commons::inline Utilities {

// One line for each thing that was loaded.
struct LoadingRecords final : virtual Service {
  std::vector<std::string> lines;
};

class LoadingTimer final : public virtual Service {
 public:
  int StartTracking();                                            // a token to finish it with
  float FinishTracking(std::string_view description, int token);  // the seconds it took; 0 when it wasn't under way

  double StartTime = Time::UnscaledNow();  // of what was begun last

 private:
  Needs<LoadingRecords> records;
  std::map<int, double> starts;  // by token
  int lastToken = 0;
};

}  // namespace Talvero::Commons::inline Utilities
