// Analytics: the services of others that hear of what players do. The platform brings each of them; here is what the
// game tells.
#pragma once

#include "commons/Runtime/Analytics/cloud-events.h"

namespace Talvero::Commons::inline Analytics {

// Collects events, so that the makers see what players do.
struct ICloudAnalytics {
  virtual void SetUserId(std::string_view id) = 0;
  virtual void SetCollectionEnabled(bool enabled) = 0;
  virtual void LogEvent(std::string_view eventId, const EventParameters& parameters) = 0;
  virtual Task<int64_t> GetSessionIdAsync() = 0;
};

// Finds out which advert has brought a player.
struct IAttribution {
  struct Options {
    bool EndsSessionInBackground = false, RestartsSessionInForeground = false;
  };
  virtual void Initialize(const Options& options) = 0;
  virtual void SendEvent(std::string_view name, const EventParameters& attributes) = 0;
  virtual void ReportAdRevenue(std::string_view platform, std::string_view currency, double revenue) = 0;
  virtual void ReportPurchase(std::string_view transactionId, std::string_view productId, bool isRestore) = 0;
};

// A social network that wants to know whom to show the game's adverts.
struct IAppEvents {
  virtual Task<> InitializeAsync() = 0;
  virtual bool IsInitialized() const = 0;
  virtual void SetAdvertiserTrackingEnabled(bool enabled) = 0;
  virtual void LogAppEvent(std::string_view name, std::optional<float> value, const EventParameters& parameters) = 0;
};

}  // namespace Talvero::Commons::inline Analytics
