// What happened, told once: analytics report it, quests count it, screens show it.
//
//   news->Tell(HeroUnlocked{hero.id});
//   news->On<HeroUnlocked>().Add(*this, [this](const HeroUnlocked& news) { ... });
//
// A piece of news is a record, registered like any other: DESCRIBE in its header, REGISTER in a source.
#pragma once

#include <typeindex>
#include <unordered_map>

#include "commons/talvero.h"
#include "engine/container.h"
#include "engine/data/types.h"
#include "engine/event.h"
#include "engine/log.h"

namespace Talvero::Commons {

// Gets everything, whatever it is: analytics, a log.
struct INewsSink {
  virtual void Receive(const Type& type, const void* news) = 0;
};

class News final : public virtual Service {
 public:
  template <class TNews>
  void Tell(const TNews& news) {
    On<TNews>().Raise(news);
    for (const auto& sink : sinks) Log::Guarded("a sink of news", [&] { sink->Receive(TypeOf<TNews>(), &news); });
  }
  template <class TNews>
  Event<const TNews&>& On() {
    auto& event = events[typeid(TNews)];
    if (!event) event = std::make_shared<Event<const TNews&>>();
    return *std::static_pointer_cast<Event<const TNews&>>(event);
  }

 private:
  NeedsAll<INewsSink> sinks;
  std::unordered_map<std::type_index, std::shared_ptr<void>> events;
};

struct RewardReceived {
  std::string Source, Reward;
  int Amount = 0;
  DESCRIBE(RewardReceived, (), Source, Reward, Amount)
};

}  // namespace Talvero::Commons
