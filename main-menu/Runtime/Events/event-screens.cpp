// Live events as the menu shows them: a ticket for each one that runs, and behind it a page with its rules, its prizes
// and what it costs to enter.
#include "commons/Runtime/PlayerResources/player-resources.h"
#include "commons/Runtime/Utilities/duration-texts.h"
#include "commons/Runtime/Utilities/strings.h"
#include "engine/log.h"
#include "game-commons/Runtime/Events/event-play.h"
#include "game-commons/Runtime/Runs/play-run-handler.h"
#include "main-menu/Runtime/Events/event-bindings.h"
#include "main-menu/Runtime/PlayScreen/intro-flows.h"
#include "main-menu/Runtime/PlayScreen/pip-buttons.h"
#include "main-menu/Runtime/paid-starter.h"
#include "metagame/Runtime/Commons/Costs/cost-buttons.h"
#include "metagame/Runtime/Commons/Resources/resource-widgets.h"
#include "metagame/Runtime/Commons/Rewards/reward-previews.h"
#include "ui/highlight.h"
#include "ui/meta-widgets.h"

namespace Talvero::Ottrel::MainMenu {

using namespace std::chrono_literals;
using namespace Talvero::Commons;
using Commons::Events::ActiveEventContext;
using Commons::Events::EventRule;
using Commons::Events::IEventPlayHandler;

// --- entering

// One entry at a time, from the ticket or from the page.
class EventEntry final : public virtual Service {
 public:
  bool IsEntering() const { return starter->IsStarting(); }
  CostPtr PriceOf(const ActiveEventContext& event) const {
    return costs->GetActiveCost(event.Event->EntryCosts.Costs, event.InstanceId());
  }
  bool CanEnter(const ActiveEventContext& event) const {
    return !IsEntering() && play->CanPlay(event) && !limits->IsCostLimited(*PriceOf(event), event.InstanceId());
  }
  Task<> EnterAsync(ActiveEventContext event) {
    if (!CanEnter(event)) co_return;
    co_await starter->PlayEventAsync(
        {event.InstanceId(), PriceOf(event)}, event.Event->ConsumeOnEntry,
        [play = play, event](const CostConsumeResult& paid) { return play->PlayEventAsync(event, paid); });
  }

 private:
  Needs<CostController> costs;
  Needs<CostLimitController> limits;
  Needs<IEventPlayHandler> play;
  Needs<PaidStarter> starter;
};

// --- an event's page

class EventInfoPresenter final : public UI::Presenter, public ITimerListener {
 public:
  void Prepare() override {
    const auto& about = event->Event->Metadata;
    description->text = about.Description;
    title->text = about.Name;
    Clone(Assets::NeedTemplate(about.InfoCardAddress), &*poster);
    ShowPrizes();
    ShowRules();
    ShowExtraInfo();
    RefreshEntry();
    OnTimerTick();
    timers->RegisterListener(*this, 1s);
    metaWidgets->SetVisible(false);
    std::vector<std::string> currencies;
    for (const CostPtr& price : event->Event->EntryCosts.Costs)
      if (const auto currency = std::dynamic_pointer_cast<const CurrencyCost>(price))
        currencies.push_back(currency->ResourceId);
    purses->AddRequest(*this, currencies);
  }
  void OnClosed() override { metaWidgets->SetVisible(true); }

  void OnTimerTick() override {
    const std::optional<TimeSpan> left = TimeLeft();
    if (left && *left < 0s) {
      ShowTime("Time left:", "Event Over!");
      Hide();
      return;
    }
    const bool isLimited = limits->IsCostLimited(*price, event->InstanceId());
    enter->SetInteractable(entry->CanEnter(*event));
    enter->SetBusy(entry->IsEntering());
    clock->SetActive(left || isLimited);
    if (left)
      ShowTime("Time left:", FormattedTime(*left, false));
    else if (isLimited)
      ShowTime("Next entry:", FormattedTime(limits->GetTimeUntilReset(*price, event->InstanceId()), false));
  }

 private:
  std::optional<TimeSpan> TimeLeft() const {
    const auto& end = event->ActivePlayerEvent->EndTime;
    return end ? std::optional(*end - now->UtcNow()) : std::nullopt;
  }
  void ShowTime(std::string_view label, std::string_view value) {
    timeLabel->text = label;
    time->text = value;
  }

  void ShowPrizes() {
    const auto info = rewards->GetRewardInfo(*event);
    previews->Create(info.Rewards.ResourceRewards, info.Rewards.GachaRewards,
                     {.CombineResources = info.CombineRewards, .ShowPrefix = true, .ShowAmounts = info.ShowAmounts},
                     *prizes);
  }
  void ShowRules() {
    for (const EventRule& rule : event->Event->Rules)
      Clone(Assets::NeedTemplate("rule-" + StringUtility::ToSnakeCase(std::string(NameOf(rule.Type)))), &*rules)
          .Child("Description")
          ->Get<Text>()
          ->text = rule.Description;
  }
  void ShowExtraInfo() {
    std::string text;
    for (const auto& provider : infos)
      if (const Object& kind = *event->Event->Configuration; provider->SupportedEventType() == typeid(kind)) {
        text = provider->GetExtraInfo(*event);
        break;
      }
    extraInfo->object->SetActive(!text.empty());
    extraInfo->text = text;
  }

  // The first price that can be paid now.
  void RefreshEntry() {
    if (enter) Destroy(*enter->view->object);
    price = entry->PriceOf(*event);
    enter = ui->CreateFromAddress<Metagame::Commons::CostButtonPresenter>(
        event->Event->Metadata.EntryButtonAddress, &*entryParent, CostInstance{event->InstanceId(), price});
    enter->view->object->Add<UI::HighlightTarget>().TargetId = "event_entry_button";
    enter->OnButtonClicked.Add(*this, [this](const CostInstance&) { Enter(); });
  }
  Task<> Enter() {
    enter->SetInteractable(false);
    co_await entry->EnterAsync(*event);
    if (!view) co_return;
    RefreshEntry();
    OnTimerTick();
  }

  UI::Element<Text> title{"Poster/Title/Label"}, description{"Page/Heading"}, extraInfo{"ExtraInfo"};
  UI::Element<Text> timeLabel{"Time/Label"}, time{"Time/Left"};
  UI::Element<SceneObject> clock{"Poster/Time"}, poster{"Poster/Picture"}, rules{"Rules"}, prizes{"Prizes/Row"},
      entryParent{"Enter"};
  std::shared_ptr<Metagame::Commons::CostButtonPresenter> enter;
  CostPtr price;
  Needs<ActiveEventContext> event;
  Needs<EventEntry> entry;
  Needs<CostLimitController> limits;
  Needs<Commons::Events::GenericRewardInfoProvider> rewards;
  NeedsAll<Commons::Events::IEventInfoProvider> infos;
  Needs<Metagame::Commons::CombinedResourceRewardViewFactory> previews;
  Needs<Metagame::Commons::DynamicResourceWidgets> purses;
  Needs<UI::MetaWidgetsPresenterHandler> metaWidgets;
  Needs<UI::UiFactory> ui;
  Needs<ITimerService> timers;
  Needs<IDateTimeProvider> now;
};
PRESENTER(EventInfoPresenter, "event-page")

// --- its ticket in the menu

class EventButtonPresenter final : public PipButton, public ITimerListener {
 public:
  void Prepare() override {
    const Commons::Events::Event& known = *event->Event;
    name->text = known.Metadata.Name;
    view->object->Add<UI::HighlightTarget>().TargetId = known.Id;
    if (const Ref<GameFeatureButton> feature = view->object->Get<GameFeatureButton>()) feature->featureId = known.Id;
    button->clicked.Add(*this, [this] { Open(); });
    ShowBalance();
    balances->PlayerResourceUpdated.Add(*this, [this](const PlayerResourceUpdate&) { ShowBalance(); });
    OnTimerTick();
    timers->RegisterListener(*this, 1s);
    PipButton::Prepare();
  }

  void OnTimerTick() override {
    const auto& end = event->ActivePlayerEvent->EndTime;
    clock->SetActive(end.has_value());
    time->object->SetActive(end.has_value());
    if (!end) return;
    const TimeSpan left = *end - now->UtcNow();
    time->text = left >= 0s ? FormattedTime(left, false) : "Event Over!";
    if (left < 0s) view->object->SetActive(false);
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
    const auto& prices = event->Event->EntryCosts.Costs;
    const auto price = std::find_if(prices.begin(), prices.end(), [](const CostPtr& price) {
      return std::dynamic_pointer_cast<const CurrencyCost>(price) != nullptr;
    });
    balance->object->SetActive(price != prices.end());
    if (price == prices.end()) return;
    const auto owned = balances->GetPlayerResource(static_cast<const CurrencyCost&>(**price).ResourceId);
    balance->text = fmt::format("x{}", owned ? owned->Amount : 0);
  }

  void Open() {
    if (event->Event->CanEnterDirectly)
      entry->EnterAsync(*event);
    else
      ui->CreateOverlay<EventInfoPresenter>(*event);
  }

  UI::Element<Button> button;
  UI::Element<Text> name{"Name"}, time{"Time"}, balance{"Balance"};
  UI::Element<SceneObject> clock{"Clock"};
  Needs<ActiveEventContext> event;
  Needs<EventEntry> entry;
  Needs<CostController> costs;
  Needs<CostLimitController> limits;
  Needs<PlayerResourceHandler> balances;
  Needs<UI::UiFactory> ui;
  Needs<ITimerService> timers;
  Needs<IDateTimeProvider> now;
};
PRESENTER(EventButtonPresenter, "event-ticket")

void EventButtons::Show(SceneObject& parent) const {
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
    ui->CreateOverlay<EventInfoPresenter>(*Played());
    co_return;
  }

 private:
  std::optional<ActiveEventContext> Played() const {
    if (context->Source != Commons::MainMenuLoadingContext::Event) return std::nullopt;
    for (const ActiveEventContext& running : events->GetActiveEventsForPlayer())
      if (running.Event->Id == context->EventId) return running;
    return std::nullopt;
  }

  Needs<Commons::MainMenuLoadingContext> context;
  Needs<Commons::Events::IEventController> events;
  Needs<UI::UiFactory> ui;
};

void EventBindings::Configure(Builder& builder) {
  builder.Register<Commons::Events::EventPlayHandler>();
  builder.Register<EventEntry>();
  builder.Register<ReturnToEventPageFlow>();
  builder.Register<EventButtons>();
  EventStarterBindings::Configure(builder);
}

}  // namespace Talvero::Ottrel::MainMenu
