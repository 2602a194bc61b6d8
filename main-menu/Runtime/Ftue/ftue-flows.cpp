#include "main-menu/Runtime/Ftue/ftue-flows.h"

#include "engine/data/describe.h"
#include "engine/lists.h"
#include "engine/time.h"
#include "game-commons/Runtime/Runs/active-run.h"
#include "main-menu/Runtime/GameFeatures/feature-unlocked.h"
#include "main-menu/Runtime/PlayScreen/intro-flows.h"
#include "ui/highlight.h"
#include "ui/input-blocker.h"

namespace Talvero::Ottrel::MainMenu {

// --- one step after the other

class FtueFlowRunner final : public virtual Service, public IInitializable {
 public:
  void Initialize() override {
    ui->OnViewLifecycle.Add(*this, [this](const Ref<View>& view, bool made) {
      if (!made || !awaited || view->presenter != awaited) return;
      visited = view;
      if (highlight->view) highlight->SetHighlightEnabled(false);  // after its last step it may be gone
    });
  }

  // Done when the player has taken all steps.
  Task<> RunFlow(PlayScreenFtueFlow flow) {
    std::erase_if(flow.Steps,
                  [this](const auto& step) { return step.Condition && !conditions->Holds(*step.Condition); });
    if (!flow.Steps.empty()) highlight = ui->Create<HighlightUiPresenter>(root->FtueRoot);
    Task<> away;  // on a screen that the last step has opened
    for (const PlayScreenFtueStep& step : flow.Steps) {
      if (!away.IsDone()) co_await away;
      co_await NextFrame();  // what the last tap has opened is there now
      if (!highlight->view) co_return;
      if (step.Delay > 0) co_await LetLook(step.Delay);
      if (!highlight->view) co_return;
      GiveWhatIsMissing(step);
      highlight->SetHighlightEnabled(true);
      const Task<> tapped = highlight->HighlightTarget(step.TargetId, step.Instructions);
      if (tapped.IsDone()) continue;  // there is no such thing
      if (&step == &flow.Steps.front()) StepAside(tapped);
      co_await tapped;
      Report(step);
      if ((awaited = step.OpensView)) away = LeaveAlone();
    }
    if (!flow.Steps.empty()) highlight->Hide();
    features->RecordSeenFtue(flow.FlowId);
  }

 private:
  void GiveWhatIsMissing(const PlayScreenFtueStep& step) const {
    for (const auto& [resource, amount] : step.RequiredResources) {
      const int missing = amount - balances->GetAdjustedResourceAmount(resource);
      if (missing > 0) balances->Update(resource, missing);
    }
  }
  void Report(const PlayScreenFtueStep& step) const {
    for (const FtueAnalyticsDispatchContext& report : step.AnalyticsDispatches)
      if (report.reason == FtueDispatchReason::ForceOpenClick) return reports->SendStep(report.description);
  }

  // A flow begins on the menu itself. A player who was faster, and is choosing heroes for a run already, isn't held up.
  Task<> StepAside(Task<> tapped) {
    for (bool isFree = true; !tapped.IsDone() && highlight->view; co_await NextFrame()) {
      if (isFree == !root->TopOverlay()) continue;
      isFree = !isFree;
      highlight->SetHighlightEnabled(isFree);
    }
  }

  // A button may open nothing after all. So the flow waits no longer than it takes to open a screen.
  Task<> LeaveAlone() {
    constexpr double longestWay = 1;
    const double tapped = Time::UnscaledNow();
    co_await Until([this, tapped] { return visited || Time::UnscaledNow() - tapped > longestWay; });
    co_await Until([this] { return !visited; });
    awaited = nullptr;
  }

  Task<> LetLook(float seconds) {
    highlight->SetHighlightEnabled(false);
    blocker->BlockInput();
    co_await RealSeconds(seconds);
    if (highlight->view) blocker->AllowInput();
  }

  Needs<FtueConditions> conditions;
  Needs<UiFactory> ui;
  Needs<InputBlockerHandler> blocker;
  NeedsRef<UiRoot> root;
  Needs<PlayerResourceHandler> balances;
  Needs<FeatureAccessTracker> features;
  Needs<MetaFtueAnalyticsHandler> reports;
  std::shared_ptr<HighlightUiPresenter> highlight;
  const PresenterClass* awaited = nullptr;  // the screen that the last tap opens
  Ref<View> visited;                        // while it is open
};

// --- the flow that is due

class PlayScreenFtueRunner final : public virtual Service, public IPlayScreenIntroFlow {
 public:
  bool ShouldShow() const override { return Due(); }

  Task<> Show() override {
    const PlayScreenFtueFlow* due = Due();
    if (!due) co_return;
    if (due->IgnoreActiveRun && runs->Get()) runs->Delete();
    SetStates(*due);
    days->OnDayStarted().Add(*this, [this, due](DateTime) { SetStates(*due); });  // the menu has new tickets then
    if (!due->ShownFeatureUnlocks.empty()) {
      for (const std::string& feature : due->ShownFeatureUnlocks) reports->SendStep(feature + "_unlocked_presented");
      co_await ui->CreateOverlay<GameFeatureUnlockPresenter>(GameFeatureUnlockContext{due->ShownFeatureUnlocks})
          ->WaitForCloseAsync();
    }
    flows->RunFlow(*due);
  }

 private:
  const PlayScreenFtueFlow* Due() const {
    for (const PlayScreenFtueFlow& flow : settings->ftueFlows)
      if ((flow.IgnoreSeenFlag || !features->HasSeenFtue(flow.FlowId)) && conditions->Hold(flow.ConditionGroups))
        return &flow;
    return nullptr;
  }

  void SetStates(const PlayScreenFtueFlow& flow) const {
    SetStates(flow.TemporarilyLockedFeatures, GameFeatureState::Locked);
    SetStates(flow.TemporarilyHiddenFeatures, GameFeatureState::Hidden);
  }
  void SetStates(const std::vector<GameFeatureName>& ids, GameFeatureState state) const {
    if (ids.empty()) return;
    const auto buttons = root->Canvas->object->GetAllInChildren<IGameFeatureButton>();
    for (const GameFeatureUnlock& unlock : settings->FeatureUnlocks()) {
      if (!IsIn(unlock.Id, ids)) continue;
      for (const auto& button : buttons)
        if (button->FeatureId() == unlock.Id) button->SetState(state, unlock.UnlocksAtWorld);
    }
  }

  Needs<PlayScreenSettings> settings;
  Needs<FtueConditions> conditions;
  Needs<FtueFlowRunner> flows;
  NeedsRef<UiRoot> root;
  Needs<UiFactory> ui;
  Needs<IActiveRunRepository> runs;
  Needs<FeatureAccessTracker> features;
  Needs<MetaFtueAnalyticsHandler> reports;
  Needs<DailyTimerService> days;
};

void FtueFlowBindings::Configure(Builder& builder) {
  FtueConditionBindings::Configure(builder);
  builder.Register<FtueFlowRunner>();
  builder.Register<PlayScreenFtueRunner>();
}

REGISTER(PlayScreenFtueStep)
REGISTER(PlayScreenFtueFlow)

}  // namespace Talvero::Ottrel::MainMenu
