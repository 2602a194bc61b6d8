// Starts the events that are played as runs. Each kind has a starter of its own, which only plans the run.
#pragma once

#include "commons/Runtime/CrashReports/crash-report-keys.h"
#include "commons/Runtime/Engine/local-id.h"
#include "commons/Runtime/Feedback/feedback.h"
#include "game-commons/Runtime/Runs/run-news.h"
#include "game-commons/Runtime/Stats/stat-provider.h"
#include "gameplay/Runtime/Events/event-runs.h"

namespace Talvero::Ottrel::MainMenu {

// What one kind of event decides about a run.
struct GameplayEventRunPlan {
  std::string name;
  int levelIndex = 0;  // the player's world, or the stage: as strong are the enemies
  float damageScale = 1;
  int recommendedAttackPower = 0;
  uint32_t worldSeed = 0, deckSeed = 0;
  HealthContext health;
  std::vector<std::shared_ptr<IInjectedRunObject>> runObjects = {};
};

// Starts a run that isn't stored: a player who leaves it can't go on with it.
template <class TConfiguration>
class GameplayEventStarter : public Events::EventStarterBase<TConfiguration> {
 public:
  Task<> StartEventAsync(Events::ActiveEventContext event, CostConsumeResult) override {
    const TConfiguration& configuration = this->ConfigurationOf(event);
    GameplayEventRunPlan plan = Plan(event, configuration);
    const std::string& address = configuration.RunConfigurationAddress;
    const auto rooms = Assets::Load<Gameplay::GameplayEventRunConfiguration>(address);
    if (!rooms) throw std::invalid_argument("the rooms of " + event.Event->Id + " are missing: " + address);
    const auto world = rooms->AsWorld(plan.name, plan.recommendedAttackPower);
    const auto run = MakeRun(plan, configuration, *rooms, *world);
    plan.runObjects.push_back(rooms);
    const auto id = std::make_shared<GameplayEventIdContext>();
    id->EventId = event.Event->Id;
    plan.runObjects.push_back(id);
    if (const auto entry = unplayed->Get())
      plan.runObjects.push_back(std::make_shared<Gameplay::GameplayEventEntry>(entry));
    news->Tell(RunStarted{*run, *world, event.Event->Id, configuration.EventAnalyticsIdentifier, plan.levelIndex});
    music->PlayMusic(MusicType::Game);
    co_await loadingScreen->Toggle(true);
    co_await loader->LoadRunAsync({.run = run,
                                   .world = world,
                                   .enemyDamage = rooms->EnemyDamageAt(plan.levelIndex, plan.damageScale),
                                   .injectedRunObjects = plan.runObjects});
    loadingScreen->Toggle(false);
  }

 protected:
  virtual GameplayEventRunPlan Plan(const Events::ActiveEventContext& event, const TConfiguration& configuration) = 0;

  void ReportAs(const std::string& text) const {
    for (const auto& keys : crashReports) keys->SetKey("gameplay_event_context", text);
  }

  Needs<IStatProvider> stats;
  Needs<IDateTimeProvider> clock;

 private:
  std::shared_ptr<ActiveRun> MakeRun(const GameplayEventRunPlan& plan, const TConfiguration& configuration,
                                     const Gameplay::GameplayEventRunConfiguration& rooms,
                                     const WorldConfiguration& world) {
    const auto run = std::make_shared<ActiveRun>();
    run->Id = Guid::New();
    run->RunType = RunType::GameplayEvent;
    run->StartTime = clock->UtcNow();
    run->GameVersion = VersionUtility::GetVersion();
    run->TotalRoomCount = world.RoomCount();
    run->VisualRoomCount = world.VisualRoomCount();
    run->HealthContext = plan.health;
    run->SeedStates = CreateSeeds(*randomFactory, plan.worldSeed);
    run->Deck = decks->BuildWithSeed(plan.deckSeed, configuration.DeckSize);
    run->SkillRerolls = stats->template Get<int>(StatIds::SKILL_REROLLS);
    const int skills = stats->template Get<int>(StatIds::ADDITIONAL_STARTING_SKILLS) + rooms.starterSkillPoints;
    if (skills > 0) run->SkillPoints.push_back({rooms.starterSkillPool, skills});
    return run;
  }

  Needs<RandomFactory> randomFactory;
  Needs<SeededDeckBuilder> decks;
  Needs<News> news;
  Needs<IRunLoader> loader;
  Needs<ILoadingScreenController> loadingScreen;
  Needs<Events::UnplayedEntryRepository> unplayed;
  Needs<IMusicManager> music;
  NeedsAll<ICrashReportKeySetter> crashReports;
};

}  // namespace Talvero::Ottrel::MainMenu
