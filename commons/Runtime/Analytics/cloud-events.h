// How news become events of analytics. A dispatcher listens, and writes each piece of news as an event:
//
//   class CloudQuestEventDispatcher final : public MetaCloudEventDispatcherBase {
//    public:
//     void Initialize() override {
//       On<QuestClaimed>([this](const QuestClaimed& quest) {
//         Send("task_claimed", {{"task_type", quest.Id}, {"amount_received", quest.Amount}});
//       });
//     }
//   };
//
// That is all, besides one line `builder.Register<CloudQuestEventDispatcher>()` in the scope that has what it needs: it
// listens as long as that scope lives. Derive from CloudEventDispatcher when the event begins with what is known of
// every player. Whatever it throws is logged, and the game goes on.
#pragma once

#include "commons/Runtime/News/news.h"
#include "engine/time.h"

namespace Talvero::Commons::inline Analytics {

struct EventParameter {
  EventParameter(std::string key, std::string value);                 // warns when it is long, and keeps it
  EventParameter(std::string key, const char* value);                 // nullptr: "unknown"
  EventParameter(std::string key, bool value);                        // "True" or "False"
  EventParameter(std::string key, double value, const char* format);  // "{:.2f}", with a point everywhere
  EventParameter(std::string key, std::integral auto number) : EventParameter(std::move(key), std::to_string(number)) {}

  std::string Key, Value;
};
using EventParameters = std::vector<EventParameter>;

std::string MakeDateString(DateTime date);      // "2024-03-05"
std::string MakeDateTimeString(DateTime time);  // "2024-03-05 14:07:09Z"

// Where all events go (cloud-analytics.h).
struct ICloudAnalyticsController {
  virtual void SendEvent(std::string_view eventId, EventParameters parameters) = 0;  // never fails
  virtual Task<int64_t> GetSessionIdAsync() = 0;
};

class MetaCloudEventDispatcherBase : public virtual Service, public IInitializable {
 protected:
  template <class TNews, class Write>
  void On(Write write) {
    news->On<TNews>().Add(*this, std::move(write));
  }
  void Send(std::string_view eventId, EventParameters parameters) const {
    cloud->SendEvent(eventId, std::move(parameters));
  }

 private:
  Needs<News> news;
  Needs<ICloudAnalyticsController> cloud;
};

// Tells what is known of every player.
struct IAnalyticsStandardParameterProducer {
  virtual void FillStandardParameters(EventParameters& list) = 0;  // his purchases, energy and gold, the game's version
  virtual void FillCurrencyParameters(EventParameters& list) = 0;  // all his balances
};

class CloudEventDispatcher : public MetaCloudEventDispatcherBase {
 protected:
  void Send(std::string_view eventId, const EventParameters& parameters) const;

 private:
  Needs<IAnalyticsStandardParameterProducer> standard;
};

}  // namespace Talvero::Commons::inline Analytics
