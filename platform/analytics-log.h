// Analytics that nobody collects on this platform: events are written into a file in the player's data folder, one line
// of JSON each, and stay there: "analytics.jsonl", and "analytics-before.jsonl" for what came before.
#pragma once

#include "commons/Runtime/Analytics/outside-services.h"
#include "engine/data/files.h"

namespace Talvero::Platform {

class AnalyticsLog final : public virtual Service, public ICloudAnalytics, public IAttribution, public IAppEvents {
 public:
  static constexpr uintmax_t MostBytes = 1 << 20;  // of each file

  void SetUserId(std::string_view id) override {}
  void SetCollectionEnabled(bool enabled) override { isCollecting = enabled; }
  void LogEvent(std::string_view eventId, const EventParameters& parameters) override;
  Task<int64_t> GetSessionIdAsync() override { co_return sessionId; }

  void Initialize(const Options& options) override {}
  void SendEvent(std::string_view name, const EventParameters& attributes) override;
  void ReportAdRevenue(std::string_view platform, std::string_view currency, double revenue) override;
  void ReportPurchase(std::string_view transactionId, std::string_view productId, bool isRestore) override;

  Task<> InitializeAsync() override;
  bool IsInitialized() const override { return hasAppEvents; }
  void SetAdvertiserTrackingEnabled(bool enabled) override {}
  void LogAppEvent(std::string_view name, std::optional<float> value, const EventParameters& parameters) override;

 private:
  void Write(std::string_view service, std::string_view name, const EventParameters& parameters);

  const int64_t sessionId = ToUnixSeconds(Time::UtcNow());
  bool isCollecting = false, hasAppEvents = false, hasWarned = false;
};

}  // namespace Talvero::Platform
