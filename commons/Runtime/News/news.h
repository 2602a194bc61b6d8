// What happened, told once: analytics report it, quests count it, screens show it. Any struct can be news. It stands
// beside the code that tells it.
//
//   news->Tell(HeroUnlocked{hero.id});  // the caller goes on, also when a listener fails
//   news->On<HeroUnlocked>().Add(*this, [this](const HeroUnlocked& unlocked) { ... });
#pragma once

#include <typeindex>
#include <unordered_map>

#include "commons/talvero.h"
#include "engine/container.h"
#include "engine/event.h"

namespace Talvero::Commons {

class News final : public virtual Service {
 public:
  template <class TNews>
  void Tell(const TNews& news) {
    On<TNews>().Raise(news);
  }
  template <class TNews>
  Event<const TNews&>& On() {
    auto& event = events[typeid(TNews)];
    if (!event) event = std::make_shared<Event<const TNews&>>();
    return *std::static_pointer_cast<Event<const TNews&>>(event);
  }

 private:
  std::unordered_map<std::type_index, std::shared_ptr<void>> events;
};

}  // namespace Talvero::Commons
