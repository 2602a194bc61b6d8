#include "main-menu/Runtime/PlayScreen/intro-flows.h"

#include "engine/data/describe.h"
#include "game-commons/Runtime/Runs/run-news.h"
#include "game-commons/Runtime/Versioning/version.h"
#include "gameplay/Runtime/Runs/run-progress.h"
#include "main-menu/Runtime/run-bindings.h"
#include "metagame/Runtime/Commons/Features/feature-access.h"
#include "metagame/Runtime/Commons/Resources/resource-widgets.h"
#include "ui/yes-no.h"

namespace Talvero::Ottrel::MainMenu {

size_t IntroFlows::PlaceOf(const IPlayScreenIntroFlow& flow) const {
  const auto& priorities = settings->introFlowPriorities;
  const std::string name = SimpleNameOf(typeid(flow));
  return std::ranges::find_if(priorities, [&](auto& priority) { return priority.Type == name; }) - priorities.begin();
}

Task<> IntroFlows::RunAsync() {
  std::vector<std::shared_ptr<IPlayScreenIntroFlow>> sorted = flows;
  std::ranges::stable_sort(sorted, [this](const auto& a, const auto& b) { return PlaceOf(*a) < PlaceOf(*b); });
  for (const auto& flow : sorted) {
    if (!flow->ShouldShow()) continue;
    co_await flow->Show();
    if (Ended()) co_return;  // it has led out of the menu
    const size_t place = PlaceOf(*flow);
    if (place < settings->introFlowPriorities.size() && settings->introFlowPriorities[place].Interrupts) co_return;
  }
}

// --- the flows

// Hides the menu until the player has answered. Who gives a run up is asked once more.
class ResumeRunPresenter final : public YesNoPresenter {
  void Refuse() override {
    if (leaving.IsDone()) leaving = Leave();
  }
  Task<> Leave() {
    const auto question = ui->CreateOverlay<YesNoPresenter>(
        YesNoContext{.Title = "You sure?",
                     .Text = "If you give up now, all progress and rewards from this run will be lost!",
                     .YesText = "Keep it",
                     .NoText = "Give up"});
    if (!co_await question->WaitForChoice()) Decide(false);
  }

  Task<> leaving;
  Needs<UiFactory> ui;
};
PRESENTER(ResumeRunPresenter, "resume-run", PopupOpened{})

// Offers to go on with a run during which the game was left. That costs no energy.
class ResumeRunFlow final : public virtual Service, public IPlayScreenIntroFlow {
 public:
  bool ShouldShow() const override {
    if (context->Source != MainMenuLoadingContext::Splash) return false;
    const auto run = runs->Get();
    if (!run || run->GameVersion != VersionUtility::GetVersion()) return false;
    if (!IsWhole(*run)) runs->Delete();
    return runs->Get() != nullptr;
  }

  Task<> Show() override {
    const auto popup =
        ui->CreateOverlay<ResumeRunPresenter>(YesNoContext{.Title = "Welcome back!",
                                                           .Text = "Your run isn't over yet. Go on where you left it?",
                                                           .YesText = "Go on",
                                                           .NoText = "Give up",
                                                           .ReportedName = "resume_battle"});
    purses->AddRequest(*popup, {});  // nothing is to be paid
    if (co_await popup->WaitForChoice())
      co_await play->BeginAsync();
    else
      GiveUp();
  }

 private:
  // Its file may have been damaged, or the game's content may have changed.
  bool IsWhole(const ActiveRun& run) const {
    const auto isKnown = [this](const Card& card) { return heroes->TryGetCharacter(card.CharacterId) != nullptr; };
    const auto& cards = run.Deck.Cards;
    return run.WorldIndex >= 0 && run.WorldIndex < worlds->WorldCount() && run.CurrentRoomIndex >= 0 &&
           run.RoomSubIndex >= 0 && run.HealthContext.CurrentHealth > 0 && !cards.empty() &&
           std::ranges::all_of(cards, isKnown);
  }

  void GiveUp() {
    const auto run = runs->Get();
    if (!run) return;
    news->Tell(RunFinished{*run, "quit"});
    runs->Delete();
    if (!features->HasSeenFtue("gameplay_ftue_completed")) steps->Reset();
  }

  Needs<MainMenuLoadingContext> context;
  Needs<IActiveRunRepository> runs;
  Needs<CharacterCollection> heroes;
  Needs<WorldProvider> worlds;
  Needs<RunStarter> play;
  Needs<News> news;
  Needs<FeatureAccessTracker> features;
  Needs<IFtueStepProvider> steps;
  Needs<DynamicResourceWidgets> purses;
  Needs<UiFactory> ui;
};

// Tells of a run that was won right before the game ended: its own last screen never came.
class WonRunFlow final : public virtual Service, public IPlayScreenIntroFlow {
 public:
  bool ShouldShow() const override {
    return context->Source == MainMenuLoadingContext::Splash && closer->PaidAtStart() != nullptr;
  }

  Task<> Show() override {
    news->Tell(RunFinished{*closer->PaidAtStart(), "win"});
    co_await ui
        ->CreateOverlay<ResumeRunPresenter>(
            YesNoContext{.Title = "World cleared!",
                         .Text = "You won your last run right before you left. All that it earned is yours!",
                         .YesText = "Nice"})
        ->WaitForDecision();
  }

 private:
  Needs<MainMenuLoadingContext> context;
  Needs<Gameplay::RunCloser> closer;
  Needs<News> news;
  Needs<UiFactory> ui;
};

void IntroFlowBindings::Configure(Builder& builder) {
  builder.Register<IntroFlows>();
  builder.Register<ResumeRunFlow>();
  builder.Register<WonRunFlow>();
  FtueFlowBindings::Configure(builder);
}

REGISTER(PlayScreenIntroFlowPriority)
REGISTER(PlayScreenSettings)

}  // namespace Talvero::Ottrel::MainMenu
