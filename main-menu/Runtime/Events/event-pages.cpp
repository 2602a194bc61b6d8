// The page of a live event: its rules, its prizes and what it costs to enter.
#include "main-menu/Runtime/Events/event-pages.h"

#include "commons/Runtime/Utilities/duration-texts.h"
#include "commons/Runtime/Utilities/strings.h"
#include "game-commons/Runtime/Runs/play-run-handler.h"
#include "main-menu/Runtime/Events/event-bindings.h"
#include "main-menu/Runtime/Events/event-entry.h"
#include "main-menu/Runtime/PlayScreen/intro-flows.h"
#include "metagame/Runtime/Commons/Costs/cost-buttons.h"
#include "metagame/Runtime/Commons/Resources/resource-widgets.h"
#include "metagame/Runtime/Commons/Rewards/reward-previews.h"
#include "ui/highlight.h"
#include "ui/meta-widgets.h"
#include "ui/overlay-text.h"

namespace Talvero::Ottrel::MainMenu {

using namespace std::chrono_literals;
using Events::ActiveEventContext;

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
    RefreshTime();
    if (entry->TimeLeft(event).value_or(1s) <= 0s) End();
  }

 private:
  void RefreshTime() {
    const std::optional<TimeSpan> left = entry->TimeLeft(event);
    const bool isUsed = limits->IsCostLimited(*price, event.InstanceId());
    enter->SetInteractable(entry->CanEnter(event, *price));
    enter->SetBusy(entry->IsEntering());
    enter->SetLabel(isUsed ? "Tomorrow" : "Play");  // what is used up is a try a day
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
  void ShowRules() {
    for (const Events::EventRule& rule : event.Event->Rules) {
      const std::string look = "rule-" + StringUtility::ToSnakeCase(NameOf(rule.Type));
      Clone(Assets::NeedTemplate(look), &*rules).Child("Description")->Get<Text>()->text = rule.Description;
    }
  }
  void ShowExtraInfo() {
    const Object& kind = *event.Event->Configuration;
    const auto provider =
        std::ranges::find_if(infos, [&](auto& info) { return info->SupportedEventType() == typeid(kind); });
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
  bool hasEnded = false;
  Needs<EventPage> page;
  const ActiveEventContext event = page->event;
  Needs<EventEntry> entry;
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

// Back from its run the player finds the page open again.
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

void EventPageBindings::Configure(Builder& builder) {
  builder.Register<EventPages>();
  builder.Register<ReturnToEventPageFlow>();
}

}  // namespace Talvero::Ottrel::MainMenu
