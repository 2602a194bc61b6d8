// Live events as the menu shows them: a ticket for each one that runs, and behind it a page with its rules, its prizes
// and what it costs to enter.
#include "commons/Runtime/PlayerResources/player-resources.h"
#include "commons/Runtime/Utilities/duration-texts.h"
#include "commons/Runtime/Utilities/strings.h"
#include "engine/log.h"
#include "game-commons/Runtime/Events/event-play.h"
#include "game-commons/Runtime/Runs/play-run-handler.h"
#include "main-menu/Runtime/Events/event-bindings.h"
#include "main-menu/Runtime/Events/event-pages.h"
#include "main-menu/Runtime/PlayScreen/intro-flows.h"
#include "main-menu/Runtime/PlayScreen/pip-buttons.h"
#include "main-menu/Runtime/paid-starter.h"
#include "metagame/Runtime/Commons/Costs/cost-buttons.h"
#include "metagame/Runtime/Commons/Resources/resource-widgets.h"
#include "metagame/Runtime/Commons/Rewards/reward-previews.h"
#include "ui/highlight.h"
#include "ui/meta-widgets.h"
#include "ui/overlay-text.h"

namespace Talvero::Ottrel::MainMenu {

using namespace std::chrono_literals;
using Events::ActiveEventContext;
using Events::EventPlayHandler;
using Events::EventRule;

// --- entering

// One entry at a time, from the ticket or from the page.
class EventEntry final : public virtual Service {
 public:
  bool IsEntering() const { return starter->IsStarting(); }
  CostPtr PriceOf(const ActiveEventContext& event) const {
    return costs->GetActiveCost(event.Event->EntryCosts.Costs, event.InstanceId());
  }
  std::optional<TimeSpan> TimeLeft(const ActiveEventContext& event) const {  // none: it never ends
    const auto& end = event.ActivePlayerEvent->EndTime;
    return end ? std::optional(*end - now->UtcNow()) : std::nullopt;
  }
  bool CanEnter(const ActiveEventContext& event, const Cost& price) const {
    return !IsEntering() && TimeLeft(event).value_or(1s) > 0s && play->CanPlay(event) &&
           !limits->IsCostLimited(price, event.InstanceId());
  }

  // For the price that the player has seen, though another one may have become the first by now.
  Task<> EnterAsync(ActiveEventContext event, CostPtr price) {
    if (!CanEnter(event, *price)) co_return;
    co_await starter->PlayEventAsync(
        {event.InstanceId(), price}, event.Event->ConsumeOnEntry,
        [this, event, price](const CostConsumeResult& paid) { return Play(event, price, paid); });
  }

  // The game was closed between the payment and the first room.
  void GiveBackUnplayed() {
    const auto entry = unplayed->Get();
    if (!entry || IsEntering()) return;
    if (const Events::Event* event = events->Get(entry->Id.EventId()))
      for (const CostPtr& price : event->EntryCosts.Costs)
        if (price->Id == entry->CostId)
          costs->GiveBack(*price, entry->Id.InstanceId(), {CostConsumeOutcome::Success, entry->ConsumedAmount});
    unplayed->Delete();
  }

 private:
  Task<> Play(ActiveEventContext event, CostPtr price, CostConsumeResult paid) {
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
    unplayed->Delete();
    if (failure) std::rethrow_exception(failure);  // whoever took the price gives it back
  }

  Needs<CostController> costs;
  Needs<CostLimitController> limits;
  Needs<EventPlayHandler> play;
  Needs<PaidStarter> starter;
  Needs<Events::EventCollection> events;
  Needs<Events::UnplayedEntryRepository> unplayed;
  Needs<IDateTimeProvider> now;
};

// --- an event's page

// The event's poster there, which also gives the page its colour.
class EventInfoCard : public Component {
 public:
  Color page;
  DESCRIBE(EventInfoCard, (Component), page)
};

struct EventPage {
  ActiveEventContext event;
  bool isReported = true;  // to analytics: the player has asked for it
};

class EventInfoPresenter final : public Presenter, public ITimerListener {
 public:
  void Prepare() override {
    const auto& about = event.Event->Metadata;
    description->text = about.Description;
    title->text = about.Name;
    background->color = Clone(Assets::Component<EventInfoCard>(about.InfoCardAddress), &*poster).page;
    ShowPrizes();
    ShowRules();
    ShowExtraInfo();
    RefreshEntry();
    RefreshTime();
    timers->RegisterListener(*this, 1s);
    metaWidgets->SetVisible(false);
    ShowPurses();
  }
  std::string ReportedName() const override {
    return page->isReported ? StringUtility::ToSnakeCase(event.Event->Metadata.Name) : "";
  }
  void OnClosed() override { metaWidgets->SetVisible(true); }

  void OnTimerTick() override {
    ShowRules();
    RefreshTime();
    if (entry->TimeLeft(event).value_or(1s) <= 0s) End();
  }

 private:
  void RefreshTime() {
    const std::optional<TimeSpan> left = entry->TimeLeft(event);
    const bool isUsed = limits->IsCostLimited(*price, event.InstanceId());
    enter->SetInteractable(entry->CanEnter(event, *price));
    enter->SetBusy(entry->IsEntering());
    enter->SetLabel(isUsed ? "Done" : "Play");
    clock->SetActive(left || isUsed);
    if (left)
      ShowTime("Time left:", *left);
    else if (isUsed)
      ShowTime("Next entry:", limits->GetTimeUntilReset(*price, event.InstanceId()));
  }
  void ShowTime(std::string_view label, TimeSpan span) {
    timeLabel->text = label;
    time->text = FormattedTime(std::max(span, TimeSpan()), false);
  }
  void End() {
    if (std::exchange(hasEnded, true)) return;
    notices->Show("event_over", OverlayTextType::Info);
    Hide();
  }

  void ShowPrizes() {
    const auto info = rewards->GetRewardInfo(event);
    previews->Create(info.Rewards.ResourceRewards, info.Rewards.GachaRewards,
                     {.CombineResources = info.CombineRewards, .ShowPrefix = true, .ShowAmounts = info.ShowAmounts},
                     *prizes);
  }
  // Another day may bring another one while the page is open.
  void ShowRules() {
    const std::vector<EventRule> now = play->RulesOf(event);
    if (now == shownRules) return;
    shownRules = now;
    DestroyChildren(*rules);
    for (const EventRule& rule : now) {
      const std::string look = "rule-" + StringUtility::ToSnakeCase(NameOf(rule.Type));
      Clone(Assets::NeedTemplate(look), &*rules).Child("Description")->Get<Text>()->text = rule.Description;
    }
  }
  void ShowExtraInfo() {
    const Object& kind = *event.Event->Configuration;
    const auto provider = std::find_if(infos.begin(), infos.end(),
                                       [&](auto& info) { return info->SupportedEventType() == typeid(kind); });
    extraInfo->text = provider == infos.end() ? "" : (*provider)->GetExtraInfo(event);
  }
  void ShowPurses() {
    std::vector<std::string> currencies;
    for (const CostPtr& cost : event.Event->EntryCosts.Costs)
      if (const auto* currency = dynamic_cast<const CurrencyCost*>(cost.get()))
        currencies.push_back(currency->ResourceId);
    purses->AddRequest(*this, currencies);
  }

  // The first price that can be paid now. Only what will be taken is shown.
  void RefreshEntry() {
    if (enter) Destroy(*enter->view->object);
    price = entry->PriceOf(event);
    enter = ui->CreateFromAddress<CostButtonPresenter>(event.Event->Metadata.EntryButtonAddress, &*entryParent,
                                                       CostInstance{event.InstanceId(), price});
    const bool isTaken = event.Event->ConsumeOnEntry || !dynamic_cast<const CurrencyCost*>(price.get());
    enter->view->Part("Price").SetActive(isTaken && !dynamic_cast<const FreeCost*>(price.get()));
    enter->view->object->Add<HighlightTarget>().TargetId = "event_entry_button";
    enter->OnButtonClicked.Add(*this, [this](const CostInstance&) { Enter(); });
  }
  Task<> Enter() {
    enter->SetInteractable(false);
    co_await entry->EnterAsync(event, price);
    if (!view || hasEnded) co_return;
    RefreshEntry();
    RefreshTime();
  }

  Element<Image> background;
  Element<Text> title{"Body/Poster/Title/Label"}, description{"Body/Page/Heading"};
  Element<Text> extraInfo{"Body/Page/Body/Bottom/ExtraInfo"};
  Element<Text> timeLabel{"Body/Poster/Time/Label"}, time{"Body/Poster/Time/Left"};
  Element<SceneObject> clock{"Body/Poster/Time"}, poster{"Body/Poster/Picture"}, rules{"Body/Page/Body/Rules"};
  Element<SceneObject> prizes{"Body/Page/Body/Bottom/Prizes/Row"}, entryParent{"Body/Page/Body/Bottom/Enter"};
  std::shared_ptr<CostButtonPresenter> enter;
  CostPtr price;
  std::vector<EventRule> shownRules;
  bool hasEnded = false;
  Needs<EventPage> page;
  const ActiveEventContext event = page->event;
  Needs<EventEntry> entry;
  Needs<EventPlayHandler> play;
  Needs<CostLimitController> limits;
  Needs<Events::GenericRewardInfoProvider> rewards;
  NeedsAll<Events::IEventInfoProvider> infos;
  Needs<CombinedResourceRewardViewFactory> previews;
  Needs<DynamicResourceWidgets> purses;
  Needs<MetaWidgetsPresenterHandler> metaWidgets;
  NeedsRef<OverlayTextContainer> notices;
  Needs<UiFactory> ui;
  Needs<TimerService> timers;
};
PRESENTER(EventInfoPresenter, "event-page", ScreenPresented{""})
REGISTER(EventInfoCard)

class EventPages final : public virtual Service, public IEventPageRequester {
 public:
  void RequestEventPage(const ActiveEventContext& event) override {
    ui->CreateOverlay<EventInfoPresenter>(EventPage{event});
  }

 private:
  Needs<UiFactory> ui;
};

// --- its ticket in the menu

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
    return std::any_of(prices.begin(), prices.end(), [&](const CostPtr& price) {
      return !std::dynamic_pointer_cast<const AdCost>(price) && costs->CanAfford(*price) &&
             !limits->IsCostLimited(*price, event->InstanceId());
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
      ui->CreateOverlay<EventInfoPresenter>(EventPage{*event});
  }

  Element<Button> button;
  Element<Text> name{"Name"}, time{"Running/Time"}, balance{"Running/Balance"};
  Element<SceneObject> clock{"Running/Clock"}, icon{"Running/Entry"};
  Needs<ActiveEventContext> event;
  Needs<EventEntry> entry;
  Needs<CostController> costs;
  Needs<CostLimitController> limits;
  Needs<PlayerResourceHandler> balances;
  Needs<UiFactory> ui;
  Needs<TimerService> timers;
};
PRESENTER(EventButtonPresenter, "event-ticket")

void EventButtons::Show(SceneObject& parent) const {
  DestroyChildren(parent);  // a day has begun while the menu is open
  entry->GiveBackUnplayed();
  events->RefreshEvents();
  auto running = events->GetActiveEventsForPlayer();
  const auto& order = settings->EventSortingPriorities;
  std::stable_sort(running.begin(), running.end(), [&](const ActiveEventContext& one, const ActiveEventContext& other) {
    return std::find(order.begin(), order.end(), one.Event->Id) <
           std::find(order.begin(), order.end(), other.Event->Id);
  });
  for (const ActiveEventContext& event : running)
    Log::Guarded("the ticket of " + event.Event->Id, [&] {
      ui->CreateFromAddress<EventButtonPresenter>(event.Event->Metadata.ButtonAddress, &parent, event);
    });
}

// --- back from its run

class ReturnToEventPageFlow final : public virtual Service, public IPlayScreenIntroFlow {
 public:
  bool ShouldShow() const override { return Played().has_value(); }
  Task<> Show() override {
    ui->CreateOverlay<EventInfoPresenter>(EventPage{.event = *Played(), .isReported = false});
    co_return;
  }

 private:
  std::optional<ActiveEventContext> Played() const {
    if (context->Source != MainMenuLoadingContext::Event) return std::nullopt;
    for (const ActiveEventContext& running : events->GetActiveEventsForPlayer())
      if (running.Event->Id == context->EventId) return running;
    return std::nullopt;
  }

  Needs<MainMenuLoadingContext> context;
  Needs<Events::EventController> events;
  Needs<UiFactory> ui;
};

void EventBindings::Configure(Builder& builder) {
  builder.Register<Events::EventPlayHandler>();
  builder.Register<EventEntry>();
  builder.Register<EventPages>();
  builder.Register<ReturnToEventPageFlow>();
  builder.Register<EventButtons>();
  EventStarterBindings::Configure(builder);
}

}  // namespace Talvero::Ottrel::MainMenu
