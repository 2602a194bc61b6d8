#include "main-menu/Runtime/Events/event-buttons.h"

#include "commons/Runtime/PlayerResources/player-resources.h"
#include "commons/Runtime/Utilities/duration-texts.h"
#include "engine/log.h"
#include "game-commons/Runtime/Decks/deck.h"
#include "main-menu/Runtime/Events/event-bindings.h"
#include "main-menu/Runtime/Events/event-entry.h"
#include "main-menu/Runtime/Events/event-pages.h"
#include "main-menu/Runtime/PlayScreen/pip-buttons.h"
#include "ui/highlight.h"

namespace Talvero::Ottrel::MainMenu {

using namespace std::chrono_literals;
using Events::ActiveEventContext;

// How long its event still runs, how many entries the player has, and a mark when he can enter.
class EventButtonPresenter final : public PipButton, public ITimerListener {
 public:
  void Prepare() override {
    const Events::Event& known = *event->Event;
    name->text = known.Metadata.Name;
    view->object->Add<HighlightTarget>().TargetId = known.Id;
    view->object->Get<GameFeatureButton>()->featureId = known.Id;
    button->clicked.Add(*this, [this] { Open(); });
    ShowBalance();
    balances->PlayerResourceUpdated.Add(*this, [this](const PlayerResourceUpdate&) {
      ShowBalance();
      RefreshPip();
    });
    OnTimerTick();
    timers->RegisterListener(*this, 1s);
    PipButton::Prepare();
  }

  void OnTimerTick() override {
    const std::optional<TimeSpan> left = entry->TimeLeft(*event);
    clock->SetActive(left && !icon->ActiveSelf());  // there is room for one of the two
    time->object->SetActive(left.has_value());
    if (!left) return;
    time->text = *left > 0s ? FormattedTime(*left, false) : "Event Over!";
    if (*left <= 0s) view->object->SetActive(false);
  }

 protected:
  bool IsPipActive() const override {
    const auto& prices = event->Event->EntryCosts.Costs;
    return std::ranges::any_of(prices, [&](const CostPtr& price) {
      return !std::dynamic_pointer_cast<const AdCost>(price) && costs->CanAfford(*price) &&
             entry->CanEnter(*event, *price);
    });
  }

 private:
  // How many entries the player has.
  void ShowBalance() {
    const CurrencyCost* currency = nullptr;
    for (const CostPtr& price : event->Event->EntryCosts.Costs)
      if (!currency) currency = dynamic_cast<const CurrencyCost*>(price.get());
    balance->object->SetActive(currency);
    icon->SetActive(currency);
    if (!currency) return;
    const auto owned = balances->GetPlayerResource(currency->ResourceId);
    balance->text = fmt::format("x{}", owned ? owned->Amount : 0);
  }

  void Open() {
    if (event->Event->CanEnterDirectly)
      entry->EnterAsync(*event, entry->PriceOf(*event));
    else
      pages->RequestEventPage(*event);
  }

  Element<Button> button;
  Element<Text> name{"Name"}, time{"Running/Time"}, balance{"Running/Balance"};
  Element<SceneObject> clock{"Running/Clock"}, icon{"Running/Entry"};
  Needs<ActiveEventContext> event;
  Needs<EventEntry> entry;
  Needs<CostController> costs;
  Needs<PlayerResourceHandler> balances;
  Needs<IEventPageRequester> pages;
  Needs<TimerService> timers;
};
PRESENTER(EventButtonPresenter, "event-ticket")

void EventButtons::Show(SceneObject& parent) const {
  DestroyChildren(parent);  // a day has begun while the menu is open
  entry->GiveBackUnplayed();
  events->RefreshEvents();
  auto running = events->GetActiveEventsForPlayer();
  const auto& order = settings->EventSortingPriorities;
  std::ranges::stable_sort(running, [&](const ActiveEventContext& one, const ActiveEventContext& other) {
    return std::ranges::find(order, one.Event->Id) < std::ranges::find(order, other.Event->Id);
  });
  for (const ActiveEventContext& event : running)
    Log::Guarded("the ticket of " + event.Event->Id, [&] {
      ui->CreateFromAddress<EventButtonPresenter>(event.Event->Metadata.ButtonAddress, &parent, event);
    });
}

void EventBindings::Configure(Builder& builder) {
  builder.Register<Events::EventPlayHandler>();
  builder.Register<EventEntry>();
  EventPageBindings::Configure(builder);
  builder.Register<EventButtons>();
  builder.Register<SeededDeckBuilder>();
  DeathAlleyBindings::Configure(builder);
  DailyEventBindings::Configure(builder);
}

}  // namespace Talvero::Ottrel::MainMenu
