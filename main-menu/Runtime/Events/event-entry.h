// Entering a live event, from its ticket or from its page.
#pragma once

#include "game-commons/Runtime/Events/event-play.h"
#include "main-menu/Runtime/paid-starter.h"

namespace Talvero::Ottrel::MainMenu {

// One entry at a time.
class EventEntry final : public virtual Service {
 public:
  bool IsEntering() const { return starter->IsStarting(); }
  CostPtr PriceOf(const Events::ActiveEventContext& event) const;  // the first one that can be paid now
  std::optional<TimeSpan> TimeLeft(const Events::ActiveEventContext& event) const;  // none: it never ends
  bool CanEnter(const Events::ActiveEventContext& event, const Cost& price) const;

  // For the price that the player has seen, though another one may have become the first by now.
  Task<> EnterAsync(Events::ActiveEventContext event, CostPtr price);

  // The game was closed between the payment and the first throw.
  void GiveBackUnplayed();

 private:
  Task<> Play(Events::ActiveEventContext event, CostPtr price, CostConsumeResult paid);

  Needs<CostController> costs;
  Needs<CostLimitController> limits;
  Needs<Events::EventPlayHandler> play;
  Needs<PaidStarter> starter;
  Needs<Events::EventCollection> events;
  Needs<Events::UnplayedEntryRepository> unplayed;
  Needs<IDateTimeProvider> now;
};

}  // namespace Talvero::Ottrel::MainMenu
