#include "platform/analytics-log.h"

#include <fstream>

#include "engine/data/json.h"
#include "engine/log.h"

namespace Talvero::Platform {

// A full disk costs the events, and one line in the log.
void AnalyticsLog::Write(std::string_view service, std::string_view name, const EventParameters& parameters) {
  if (Files::Data().empty()) return;
  const Files::Path file = Files::Data() / "analytics.jsonl";
  std::error_code error;
  if (std::filesystem::file_size(file, error) > MostBytes && !error)
    std::filesystem::rename(file, Files::Data() / "analytics-before.jsonl", error);

  Json::Members values;
  for (const EventParameter& one : parameters) values.push_back({one.Key, one.Value});
  const std::string line = Json(Json::Members{{"time", MakeDateTimeString(Time::UtcNow())},
                                              {"service", service},
                                              {"event", name},
                                              {"parameters", std::move(values)}})
                               .Print();
  std::ofstream log(file, std::ios::app);
  if (!(log << line + '\n').flush() && !std::exchange(hasWarned, true))
    Log::Warning("Events can't be written to {}", file.string());
}

void AnalyticsLog::LogEvent(std::string_view eventId, const EventParameters& parameters) {
  if (isCollecting) Write("cloud", eventId, parameters);
}

void AnalyticsLog::SendEvent(std::string_view name, const EventParameters& attributes) {
  Write("attribution", name, attributes);
}
void AnalyticsLog::ReportAdRevenue(std::string_view platform, std::string_view currency, double revenue) {
  Write("attribution", "ad revenue",
        {{"platform", std::string(platform)}, {"currency", std::string(currency)}, {"revenue", revenue, "{}"}});
}
void AnalyticsLog::ReportPurchase(std::string_view transactionId, std::string_view productId, bool isRestore) {
  Write("attribution", "purchase",
        {{"transaction", std::string(transactionId)}, {"product", std::string(productId)}, {"restore", isRestore}});
}

Task<> AnalyticsLog::InitializeAsync() {
  hasAppEvents = true;
  co_return;
}
void AnalyticsLog::LogAppEvent(std::string_view name, std::optional<float> value, const EventParameters& parameters) {
  EventParameters all = parameters;
  if (value) all.push_back({"value", fmt::format("{}", *value)});
  Write("app events", name, all);
}

}  // namespace Talvero::Platform
