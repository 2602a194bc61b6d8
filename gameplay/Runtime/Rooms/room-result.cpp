// What becomes of a decided room: the next one, or the end of the run.
#include "commons/Runtime/News/news.h"
#include "game-commons/Runtime/Parameters/parameter-controller.h"
#include "game-commons/Runtime/Worlds/room-list.h"
#include "gameplay/Runtime/Events/event-runs.h"
#include "gameplay/Runtime/Ftue/step-reports.h"
#include "gameplay/Runtime/Health/daraz-damage.h"
#include "gameplay/Runtime/Loading/loading-screen.h"
#include "gameplay/Runtime/Quests/room-quests.h"
#include "gameplay/Runtime/Rewards/room-rewards.h"
#include "gameplay/Runtime/Rewards/run-rewards.h"
#include "gameplay/Runtime/Rooms/room-outcome.h"
#include "gameplay/Runtime/Rooms/room-random.h"
#include "gameplay/Runtime/Rooms/win-sequence.h"
#include "gameplay/Runtime/Runs/UI/run-end.h"
#include "gameplay/Runtime/Runs/run-progress.h"
#include "gameplay/Runtime/Score/xp-tiers.h"
#include "gameplay/Runtime/Skills/skill-flights.h"
#include "gameplay/Runtime/Skills/skill-selection.h"
#include "gameplay/announce.h"
#include "metagame/Runtime/Commons/Features/feature-access.h"
#include "ui/ui-factory.h"

namespace Talvero::Ottrel::Gameplay {

// What the player has learnt here needn't be taught again.
class RoomFtueFlagsHandler final : public virtual Service, public IRoomWinHandler {
 public:
  void HandleRoomWin() override {
    const int number = run->CurrentRoomIndex + 1;
    for (const RoomFtueFlags& step : world->ftueFlags)
      if (step.RoomNumber == number || (step.RoomNumber == -1 && progress->IsLastRoom()))
        features->RecordSeenFtue(step.Flag);
    steps->Commit();
  }

 private:
  Needs<ActiveRun> run;
  Needs<WorldConfiguration> world;
  Needs<RunProgressController> progress;
  Needs<FeatureAccessTracker> features;
  Needs<IFtueStepProvider> steps;
};

class RoomResultRecorder final : public virtual Service, public IWonRoomKeeper {
 public:
  void RecordRoomResult(RoomResult result) {
    quests->Count();
    if (result == RoomResult::Lose) return EndRun(false);
    const int index = run->CurrentRoomIndex;
    RecordWin(*run);
    news->Tell(RoomFinished{*run});
    if (progress->IsLastRoom()) return EndRun(true);
    progress->RecordRoomWin(run);
    GoOn(index);
  }

  void KeepWonRoom() override {
    const bool isLast = progress->IsLastRoom();
    if (!run->IsRecordable() && !isLast) return;
    const auto next = std::make_shared<ActiveRun>(*run);
    RecordWin(*next);
    for (const SkillPool pool : collector->SkillsToCome()) next->SkillPoints.push_back({pool, 1});
    for (const GameplayRewardContext& found : earned->Values()) AddTo(next->AccumulatedRewards, found.Reward);
    if (isLast)
      for (const ResourceAmount& reward : rewards->RewardsFor(true)) AddTo(next->AccumulatedRewards, reward);
    progress->RecordRoomWin(next);
    if (!run->IsRecordable()) rewards->Give(*next, true);  // the next start would know nothing of it
    quests->Count();
    firstSteps->HandleRoomWin();
    if (isLast) reports->SendRunEnd();  // the menu opens to those who have ended a run
  }

 private:
  void EndRun(bool win) {
    rewards->PrepareRunRewards(win);
    rewards->GiveRunRewards(win, false);
    music->PlayMusic(win ? MusicType::Menu : MusicType::Lost);
    if (win) {
      ui->CreateOverlay<RunWinPresenter>();
    } else {
      ui->CreateOverlay<RunLosePresenter>();
      reports->SendStep(FtueDispatchReason::RoomLost);
    }
    reports->SendRunEnd();
  }

  void RecordWin(ActiveRun& won) const {
    collector->Settle();
    won.Score += score->CollectedScore;
    won.XpScore += score->CollectedXpScore;
    won.BossRoomProgress = Clamp01(won.BossRoomProgress + score->BossProgressCollected);
    if (secondWind->IsActive) won.SecondWindUsed = true;
    won.SelectedSkills = skills->TrackedSkills();
    won.ActiveModifiers = skillStats->Get();
    won.ActiveOperations = operations->ActiveOperations();
    if (room->Type != RoomType::Normal) return;
    // The next room's chances follow those of this one.
    for (RunSeedState& state : won.SeedStates.States)
      if (const auto seeded = random->SeededRngs.find(state.Type); seeded != random->SeededRngs.end())
        state.State = seeded->second->State();
  }

  Task<> GoOn(int fromRoom) {
    const int next = run->CurrentRoomIndex;
    bool isLoaded = false;
    try {
      co_await loadingScreen->MoveVeradeAsync(world, next, next > fromRoom && IsSpecial(next));
      co_await loader->LoadRunAsync({run, world, *enemyDamage, contextCollections, injectedRunObjects});
      isLoaded = true;
    } catch (...) {
      Log::Caught("the next room");
    }
    if (!isLoaded) {  // a stored run goes on from there later, and an event is given back
      for (const auto& entry : eventEntries) unplayed->CreateOrUpdate(entry->Paid);
      co_await loader->UnloadRunAsync(false);
    }
    if (isLoaded && run->IsRecordable()) gameProgress->StartRoom(run->CurrentRoomIndex);
    loadingScreen->Toggle(false);
  }

  bool IsSpecial(int room) const {
    const auto& entry = RoomConfigurationProvider::GetRoomConfigurationForIndex(*world, room);
    return !dynamic_cast<const RoomRangeConfiguration*>(entry.get());
  }

  Needs<ActiveRun> run;
  Needs<WorldConfiguration> world;
  Needs<RoomContext> room;
  Needs<RoomRngContext> random;
  Needs<RoomScoreContext> score;
  Needs<RoomScoreCollector> collector;
  Needs<SecondWindContext> secondWind;
  Needs<SkillTracker> skills;
  Needs<SkillStatModifierProvider> skillStats;
  Needs<ParameterController> operations;
  Needs<RoomQuests> quests;
  Needs<RunProgressController> progress;
  Needs<IGameProgressController> gameProgress;
  Needs<RoomFtueFlagsHandler> firstSteps;
  Needs<GameplayFtueAnalyticsHandler> reports;
  Needs<News> news;
  Needs<RunRewardHandler> rewards;
  Needs<GameplayRewards> earned;  // not yet the run's
  Needs<LoadingScreenController> loadingScreen;
  Needs<UiFactory> ui;
  Needs<IMusicManager> music;
  Needs<IRunLoader> loader;
  Needs<std::vector<EnemyDamage>> enemyDamage;
  NeedsAll<IContextCollection> contextCollections;
  NeedsAll<IInjectedRunObject> injectedRunObjects;
  NeedsAll<GameplayEventEntry> eventEntries;  // of the event that is played, or none
  Needs<Events::UnplayedEntryRepository> unplayed;
};

// Ends the playing once the result has been seen, all that was earned is the run's, and a picked skill has arrived.
class RoomResultSystem final : public GameplaySystemBase {
 public:
  void Update(float deltaTime) override {
    if (!completion->Result || winSequence->IsPlaying() || earned->Any() || skills->IsOnItsWay()) return;
    if (state->State() == GameplayState::Completed) return;
    state->SetState(GameplayState::Completed);
    if (completion->Result == RoomResult::Win)
      for (const auto& handler : winHandlers)
        Log::Guarded("a listener to a won room", [&] { handler->HandleRoomWin(); });
    recorder->RecordRoomResult(*completion->Result);
  }

 private:
  Needs<RoomCompletionContext> completion;
  Needs<WinSequenceController> winSequence;
  Needs<GameplayRewards> earned;
  Needs<SkillFlights> skills;
  Needs<GameplayStateHandler> state;
  NeedsAll<IRoomWinHandler> winHandlers;
  Lazy<RoomResultRecorder> recorder;
};

ROOM_SYSTEMS(RoomResultSystem)
ROOM_SERVICES(RoomResultRecorder, RoomFtueFlagsHandler)

}  // namespace Talvero::Ottrel::Gameplay
