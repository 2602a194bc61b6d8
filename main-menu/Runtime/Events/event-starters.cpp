// How the events start that are played as runs: the daily challenge and Zovez Iduza.
#include "commons/Runtime/CrashReports/crash-report-keys.h"
#include "commons/Runtime/Engine/local-id.h"
#include "commons/Runtime/Feedback/feedback.h"
#include "game-commons/Runtime/Progress/game-progress.h"
#include "game-commons/Runtime/Runs/run-news.h"
#include "game-commons/Runtime/Stats/stat-provider.h"
#include "gameplay/Runtime/Events/event-runs.h"
#include "main-menu/Runtime/Events/event-bindings.h"
#include "metagame/Runtime/Commons/Resources/resource-settings.h"
#include "metagame/Runtime/Deals/deal-popups.h"
#include "metagame/Runtime/Deals/insufficient-funds.h"

namespace Talvero::Ottrel::MainMenu {

using Events::ActiveEventContext;
using Events::DailyGameplayEventConfiguration;
using Events::DailyGameplayEventRewardProvider;
using Events::DeathAlleyEventConfiguration;
using Events::DeathAlleyStageProvider;
using Events::EventRule;
using Events::EventRuleType;
using Events::EventStarterBase;
using Events::UnplayedEntryRepository;
using Gameplay::GameplayEventRunConfiguration;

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

// Starts a run that isn't stored: whoever leaves it has played.
template <class TConfiguration>
class GameplayEventStarter : public EventStarterBase<TConfiguration> {
 public:
  Task<> StartEventAsync(ActiveEventContext event, CostConsumeResult) override {
    const TConfiguration& configuration = this->ConfigurationOf(event);
    GameplayEventRunPlan plan = Plan(event, configuration);
    const int turn = TurnOf(event);
    const auto rooms = RoomsOf(event);
    const auto world = rooms->AsWorld(turn, plan.name, plan.recommendedAttackPower);
    const auto run = MakeRun(plan, configuration, *rooms, *world);
    if (const auto* twist = rooms->TwistInTurn(turn)) run->ActiveModifiers = twist->ModifiersFor(run->Deck);
    plan.runObjects.push_back(rooms);
    const auto id = std::make_shared<GameplayEventIdContext>();
    id->EventId = event.Event->Id;
    plan.runObjects.push_back(id);
    if (const auto entry = unplayed->Get())
      plan.runObjects.push_back(std::make_shared<Gameplay::GameplayEventEntry>(entry));
    news->Tell(RunStarted{*run, *world, event.Event->Id, configuration.EventAnalyticsIdentifier, plan.levelIndex});
    music->PlayMusic(MusicType::Game, world->tune);
    co_await loadingScreen->Toggle(true, false);
    co_await loader->LoadRunAsync({.run = run,
                                   .world = world,
                                   .enemyDamage = rooms->EnemyDamageAt(plan.levelIndex, plan.damageScale),
                                   .injectedRunObjects = plan.runObjects});
    loadingScreen->Toggle(false);
  }

  std::vector<EventRule> RulesOf(const ActiveEventContext& event) const override {
    std::vector<EventRule> rules = event.Event->Rules;
    if (const auto* twist = RoomsOf(event)->TwistInTurn(TurnOf(event)))
      rules.insert(rules.begin(), {.Description = twist->description, .Type = EventRuleType::Modified});
    return rules;
  }

 protected:
  virtual int TurnOf(const ActiveEventContext& event) const = 0;  // which of its places and twists
  virtual GameplayEventRunPlan Plan(const ActiveEventContext& event, const TConfiguration& configuration) = 0;

  void ReportAs(const std::string& text) const {
    for (const auto& keys : crashReports) keys->SetKey("gameplay_event_context", text);
  }

  Needs<IStatProvider> stats;
  Needs<IDateTimeProvider> clock;

 private:
  std::shared_ptr<GameplayEventRunConfiguration> RoomsOf(const ActiveEventContext& event) const {
    const std::string& address = this->ConfigurationOf(event).RunConfigurationAddress;
    const auto rooms = Assets::Load<GameplayEventRunConfiguration>(address);
    if (!rooms) throw std::invalid_argument("the rooms of " + event.Event->Id + " are missing: " + address);
    return rooms;
  }

  std::shared_ptr<ActiveRun> MakeRun(const GameplayEventRunPlan& plan, const TConfiguration& configuration,
                                     const GameplayEventRunConfiguration& rooms, const WorldConfiguration& world) {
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
  Needs<UnplayedEntryRepository> unplayed;
  Needs<IMusicManager> music;
  NeedsAll<ICrashReportKeySetter> crashReports;
};

// Everybody's rooms and heroes of the date, with enemies as strong as the player's own world.
class DailyGameplayEventStarter final : public GameplayEventStarter<DailyGameplayEventConfiguration> {
  int TurnOf(const ActiveEventContext&) const override { return Events::DailySeeds::DayNumber(device->UtcNow()); }

  GameplayEventRunPlan Plan(const ActiveEventContext& event,
                            const DailyGameplayEventConfiguration& configuration) override {
    const int worldIndex = progress->GetCurrentWorldIndex();
    ReportAs(fmt::format("DailyGameplayEventConfiguration_{}", worldIndex));
    const DateTime now = device->UtcNow();
    const std::string& id = event.Event->Id;
    return {
        .name = event.Event->Metadata.Name,
        .levelIndex = worldIndex,
        .damageScale = configuration.Scaling.DamageScale,
        .recommendedAttackPower = AttackPower(configuration, worldIndex),
        .worldSeed = Events::DailySeeds::OfWorld(id, now),
        .deckSeed = Events::DailySeeds::OfDeck(id, now),
        .health = Health(configuration.StatModifiers),
        .runObjects = {std::make_shared<Gameplay::GameplayEventInjectedRunObject>(event),
                       std::make_shared<Gameplay::GameplayEventRewards>(rewards->GetRewards(event, configuration))}};
  }

  int AttackPower(const DailyGameplayEventConfiguration& configuration, int worldIndex) const {
    if (configuration.Scaling.UsePlayerAttackPower)
      return stats->Get<int>(StatIds::ATTACK_POWER, configuration.StatModifiers);
    const auto world = worlds->GetWorld(worldIndex).Get();
    const float atItsEnd = world->recommendedAttackPowerCurve.keys.back().value;
    return int(std::nearbyint(atItsEnd * configuration.Scaling.RecommendedAttackPowerScale));
  }

  HealthContext Health(const StatModifierList& modifiers) const {
    const int least = stats->Get<int>(StatIds::START_HEALTH_OVERRIDE, modifiers);
    HealthContext health;
    health.MaxHealth = stats->Get<int>(StatIds::MAX_HEALTH, modifiers);
    health.CurrentHealth = least > 0 ? least : health.MaxHealth;
    health.Shield = stats->Get<int>(StatIds::STARTING_SHIELD, modifiers);
    return health;
  }

  Needs<SystemDateTimeProvider> device;  // everybody's date, also where a clock was ahead once
  Needs<IGameProgressController> progress;
  Needs<WorldProvider> worlds;
  Needs<DailyGameplayEventRewardProvider> rewards;
};

// The same rooms for everybody who has come to the stage.
class DeathAlleyEventStarter final : public GameplayEventStarter<DeathAlleyEventConfiguration> {
 public:
  bool HasSomethingToPlay(const ActiveEventContext& event) const override {
    return !stages->GetIndexAndTotalCount(event).AllCleared();
  }

 private:
  static constexpr uint32_t WorldSeedMultiplier = 6271, DraftSeedMultiplier = 2833;

  int TurnOf(const ActiveEventContext& event) const override { return stages->GetStage(event).index; }

  GameplayEventRunPlan Plan(const ActiveEventContext& event, const DeathAlleyEventConfiguration&) override {
    if (!HasSomethingToPlay(event)) throw std::logic_error("all stages of " + event.Event->Id + " are cleared");
    const auto [stage, index] = stages->GetStage(event);
    ReportAs(fmt::format("DeathAlleyEventConfiguration_{}_0", index));
    HealthContext health;
    health.CurrentHealth = health.MaxHealth = stats->Get<int>(StatIds::MAX_HEALTH);
    health.Shield = stats->Get<int>(StatIds::STARTING_SHIELD);
    return {.name = "Zovez Iduza!",
            .levelIndex = index,
            .recommendedAttackPower = stage.RecommendedAttackPower,
            .worldSeed = (index + 1) * WorldSeedMultiplier,
            .deckSeed = (index + 1) * DraftSeedMultiplier,
            .health = health,
            .runObjects = {std::make_shared<Gameplay::DeathAlleyInjectedRunObject>(event),
                           std::make_shared<Gameplay::GameplayEventRewards>(stage.Rewards),
                           std::make_shared<Gameplay::GameplayEventInjectedRunObject>(event)}};
  }

  Needs<DeathAlleyStageProvider> stages;
};

// The "+" of the purse with passes.
class PurchaseDeathAlleyTicketHandler final : public virtual Service, public IResourceWidgetPurchaseHandler {
 public:
  Task<bool> TryPurchaseResource(std::string resourceId) override {
    if (resourceId != resources->alleyPassId) co_return false;
    if (offer.IsDone()) co_await (offer = deals->RequestDealsAsync(resourceId));
    co_return true;
  }

 private:
  Task<bool> offer;
  Needs<ResourceSettings> resources;
  Needs<DealRequester> deals;
};

void EventStarterBindings::Configure(Builder& builder) {
  builder.Register<SeededDeckBuilder>();
  builder.Register<DeathAlleyEventStarter>();
  builder.Register<PurchaseDeathAlleyTicketHandler>();
  builder.Register<DailyGameplayEventStarter>();
}

}  // namespace Talvero::Ottrel::MainMenu
