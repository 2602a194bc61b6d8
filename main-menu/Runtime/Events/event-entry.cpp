#include "main-menu/Runtime/Events/event-entry.h"

#include "gameplay/gameplay-scope.h"

namespace Talvero::Ottrel::MainMenu {

using namespace std::chrono_literals;
using Events::ActiveEventContext;

CostPtr EventEntry::PriceOf(const ActiveEventContext& event) const {
  return costs->GetActiveCost(event.Event->EntryCosts.Costs, event.InstanceId());
}

std::optional<TimeSpan> EventEntry::TimeLeft(const ActiveEventContext& event) const {
  const auto& end = event.ActivePlayerEvent->EndTime;
  return end ? std::optional(*end - now->UtcNow()) : std::nullopt;
}

bool EventEntry::CanEnter(const ActiveEventContext& event, const Cost& price) const {
  return !IsEntering() && TimeLeft(event).value_or(1s) > 0s && play->CanPlay(event) &&
         !limits->IsCostLimited(price, event.InstanceId());
}

Task<> EventEntry::EnterAsync(ActiveEventContext event, CostPtr price) {
  if (!CanEnter(event, *price)) co_return;
  co_await starter->PlayEventAsync(
      {event.InstanceId(), price}, event.Event->ConsumeOnEntry,
      [this, event, price](const CostConsumeResult& paid) { return Play(event, price, paid); });
}

Task<> EventEntry::Play(ActiveEventContext event, CostPtr price, CostConsumeResult paid) {
  const auto entry = std::make_shared<Events::UnplayedEntry>();
  entry->Id = event.ActivePlayerEvent->Id;
  entry->CostId = price->Id;
  entry->ConsumedAmount = paid.ConsumedAmount;
  unplayed->CreateOrUpdate(entry);
  std::exception_ptr failure;
  try {
    co_await play->PlayEventAsync(event, paid);
  } catch (...) {
    failure = std::current_exception();
  }
  if (failure || !Find<Gameplay::GameplayLifetimeScope>()) unplayed->Delete();  // a room does so at its first throw
  if (failure) std::rethrow_exception(failure);                                 // PaidStarter then gives the price back
}

void EventEntry::GiveBackUnplayed() {
  const auto entry = unplayed->Get();
  if (!entry || IsEntering()) return;
  if (const Events::Event* event = events->Get(entry->Id.EventId()))
    for (const CostPtr& price : event->EntryCosts.Costs)
      if (price->Id == entry->CostId)
        costs->GiveBack(*price, entry->Id.InstanceId(), {CostConsumeOutcome::Success, entry->ConsumedAmount});
  unplayed->Delete();
}

}  // namespace Talvero::Ottrel::MainMenu
