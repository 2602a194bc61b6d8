#include "commons/Runtime/Analytics/cloud-events.h"

#include "engine/log.h"

namespace Talvero::Commons::inline Analytics {

EventParameter::EventParameter(std::string key, std::string value) : Key(std::move(key)), Value(std::move(value)) {
  if (Value.size() > 100) Log::Warning("Got key {} with value of length {}", Key, Value.size());
}

EventParameter::EventParameter(std::string key, const char* value)
    : EventParameter(std::move(key), std::string(value ? value : "unknown")) {}

EventParameter::EventParameter(std::string key, bool value)
    : EventParameter(std::move(key), std::string(value ? "True" : "False")) {}

EventParameter::EventParameter(std::string key, double value, const char* format)
    : EventParameter(std::move(key), fmt::format(fmt::runtime(format), value)) {}

std::string MakeDateString(DateTime date) {
  const auto day = CalendarDay(date);
  return fmt::format("{:04}-{:02}-{:02}", int(day.year()), unsigned(day.month()), unsigned(day.day()));
}

std::string MakeDateTimeString(DateTime time) {
  const auto seconds = static_cast<int>(ToSeconds(TimeOfDay(time)));
  return fmt::format("{} {:02}:{:02}:{:02}Z", MakeDateString(time), seconds / 3600, seconds / 60 % 60, seconds % 60);
}

void CloudEventDispatcher::Send(std::string_view eventId, const EventParameters& parameters) const {
  EventParameters all;
  standard->FillStandardParameters(all);
  all.insert(all.end(), parameters.begin(), parameters.end());
  MetaCloudEventDispatcherBase::Send(eventId, std::move(all));
}

}  // namespace Talvero::Commons::inline Analytics
