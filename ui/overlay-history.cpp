#include "ui/overlay-history.h"

#include "engine/log.h"

namespace Talvero::UI {

void RotatingOverlayLogger::AddToLog(std::string value) {
  log.push_front(std::move(value));
  if (log.size() > ScreensToLog) log.pop_back();
  Log::Guarded("the history of overlays", [&] {
    for (size_t i = 0; i < log.size(); ++i) crashReports->SetKey(fmt::format("OverlayHistory_{}", i), log[i]);
  });
}

}  // namespace Talvero::UI
