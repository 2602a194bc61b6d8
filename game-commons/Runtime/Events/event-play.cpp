#include "game-commons/Runtime/Events/event-play.h"

#include "engine/data/describe.h"

namespace Talvero::Ottrel::Commons::Events {

static std::shared_ptr<IEventStarter> StarterOf(const std::vector<std::shared_ptr<IEventStarter>>& starters,
                                                const ActiveEventContext& event) {
  for (const auto& starter : starters)
    if (starter->CanStartEvent(event)) return starter;
  return nullptr;
}

bool EventPlayHandler::CanPlay(const ActiveEventContext& event) const {
  const auto starter = StarterOf(starters, event);
  return starter && starter->HasSomethingToPlay(event);
}

Task<> EventPlayHandler::PlayEventAsync(ActiveEventContext event, CostConsumeResult paid) {
  const auto starter = StarterOf(starters, event);
  if (!starter) throw std::logic_error("nobody knows how to start the event " + event.Event->Id);
  co_await starter->StartEventAsync(event, paid);
}

EventRewardInfo GenericRewardInfoProvider::GetRewardInfo(const ActiveEventContext& event) const {
  for (const auto& provider : providers)
    if (provider->CanHandle(*event.Event->Configuration)) return provider->GetRewardInfo(event);
  throw std::logic_error("nobody knows what the event " + event.Event->Id + " pays");
}

REGISTER(UnplayedEntry)
REGISTER(EventRewards)

}  // namespace Talvero::Ottrel::Commons::Events
