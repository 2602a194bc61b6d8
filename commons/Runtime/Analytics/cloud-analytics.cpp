#include "commons/Runtime/Analytics/cloud-analytics.h"

#include <boost/algorithm/string/trim.hpp>

namespace Talvero::Commons::inline Analytics {

constexpr size_t MaxCache = 20;

// When the service throws, only that event is lost.
void CloudAnalyticsController::SendEvent(std::string_view eventId, EventParameters parameters) {
  if (!started && cache.size() < MaxCache) {
    cache.push_back({std::string(eventId), std::move(parameters)});
  } else if (!started) {
    Log::Warning("Analytics aren't initialized and {} events wait already, {} won't be sent", MaxCache, eventId);
  } else {
    try {
      service->LogEvent(boost::trim_copy(std::string(eventId)), parameters);
    } catch (const std::exception& error) {
      Log::Warning("The event {} is lost: {}", eventId, error.what());
    }
  }
}

void CloudAnalyticsController::OnCloudServicesInitialized() {
  service->SetUserId(localId->Get());
  started = true;
  service->SetCollectionEnabled(true);
  for (CachedEvent& event : std::exchange(cache, {})) SendEvent(event.EventId, std::move(event.Parameters));
  SendEvent("fbapi_initialized", {{"success", true}});
}

}  // namespace Talvero::Commons::inline Analytics
