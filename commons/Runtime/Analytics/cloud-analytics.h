// The way of all events to the cloud service for analytics. Until that has started they wait, the first 20 of them.
#pragma once

#include "commons/Runtime/Analytics/outside-services.h"
#include "commons/Runtime/Bootstrap/cloud-services.h"
#include "commons/Runtime/Engine/local-id.h"

namespace Talvero::Commons::inline Analytics {

class CloudAnalyticsController final : public virtual Service,
                                       public ICloudAnalyticsController,
                                       public ICloudInitializationListener {
 public:
  void SendEvent(std::string_view eventId, EventParameters parameters) override;
  Task<int64_t> GetSessionIdAsync() override { return service->GetSessionIdAsync(); }
  void OnCloudServicesInitialized() override;

 private:
  struct CachedEvent {
    std::string EventId;
    EventParameters Parameters;
  };

  Needs<ICloudAnalytics> service;
  Needs<ILocalIdProvider> localId;
  std::vector<CachedEvent> cache;
  bool started = false;
};

}  // namespace Talvero::Commons::inline Analytics
