#include <gmock/gmock.h>
#include <sys/wait.h>
#include <unistd.h>

#include "commons/Runtime/Json/json-bindings.h"
#include "commons/Runtime/Utilities/utility-bindings.h"
#include "game-commons/Runtime/GameFeatures/game-features.h"
#include "game-commons/Runtime/Modifiers/modifiers.h"
#include "game-commons/Runtime/Parameters/parameter-controller.h"
#include "game-commons/Runtime/Roulette/roulette-rewards.h"
#include "game-commons/Runtime/Runs/play-run-handler.h"
#include "game-commons/Runtime/Runs/run-music.h"
#include "game-commons/Runtime/Stats/stat-bindings.h"
#include "game-commons/currency-formatter.h"
#include "tests/hand-progress.h"
#include "tests/make.h"
#include "tests/own-data.h"

namespace Talvero::Ottrel::Commons {
namespace {

using namespace Talvero::Commons;
using testing::ElementsAre;

struct Stats final : virtual Service, IStatProvider {
  const StatValue& Find(std::string_view id, std::string_view, StatType) override {
    return value = id == StatIds::MAX_HEALTH ? 120 : id == StatIds::ADDITIONAL_STARTING_SKILLS ? 1 : 0;
  }
  StatValue Calculate(std::string_view, StatType, const StatModifierList&, const StatModifierList&) override {
    return value;
  }
  StatValue value;
};
struct Drafts final : virtual Service, IDeckBuilder {
  Task<Deck> BuildAsync() override { co_return BuildForRoster({"carrot", "bamboo"}); }
};

std::shared_ptr<WorldConfiguration> MakeWorld(int rooms) {
  auto world = std::make_shared<WorldConfiguration>();
  auto range = std::make_shared<RoomRangeConfiguration>();
  range->numberOfRooms = rooms;
  world->rooms = {range, std::make_shared<RewardRoomConfiguration>(), std::make_shared<BossRoomConfiguration>()};
  return world;
}

struct RunsTest : testing::Test, OwnData {
  RunsTest() {
    for (auto [name, rooms] : {std::pair("meadow", 5), {"cave", 3}, {"night-meadow", 2}})
      Files::Write(
          folder / "content" / (std::string(name) + ".json"),
          R"({"$type": "WorldConfiguration", "rooms": [{"$type": "RoomRangeConfiguration", "numberOfRooms": )" +
              std::to_string(rooms) + "}, null]}");
    Assets::Open(folder / "content");
    auto worlds = std::make_shared<WorldCollection>();
    worlds->worlds = {{"meadow"}, {"cave"}};
    auto overrides = std::make_shared<WorldOverrideCollection>();
    overrides->worldOverrides = {{.WorldIndex = 0, .Overrides = {{{"night-meadow"}, "night"}, {{"cave"}, "never"}}}};
    scope = Scope::Build(nullptr, [&](Builder& builder) {
      builder.RegisterInstance(worlds);
      builder.RegisterInstance(overrides);
      builder.Register<Stats>();
      builder.Register<Drafts>();
      builder.Register<Utilities::SystemDateTimeProvider>();
      builder.Register<Talvero::Commons::News>();
      builder.Register<ActiveRunProvider>();
      Persistence::JsonBindings::Configure(builder);
      Persistence::RegisterPrivateRepository<ActiveRunRepository>(builder);
      Players::PlayerBindings::Configure(builder);
      Metagame::Commons::FeatureBindings::Configure(builder);
      RootWorldBindings::Configure(builder);
      RootProgressBindings::Configure(builder);
    });
  }
  ~RunsTest() override {
    scope->Dispose();
    Assets::Open(Files::Content());
  }
  RunAndWorld Get() { return scope->Get<IActiveRunProvider>()->GetAsync().Result(); }

  std::shared_ptr<Scope> scope;
};

TEST_F(RunsTest, ANewRunIsMadeAndThenResumed) {
  const auto [run, world] = Get();
  EXPECT_TRUE(run->IsRecordable());
  EXPECT_EQ(run->HealthContext.CurrentHealth, 120);
  EXPECT_EQ(run->SkillPoints.at(0).Count, 2);
  EXPECT_EQ(run->TotalRoomCount, 5);
  EXPECT_EQ(run->Deck.Cards.at(0).CharacterId, "carrot");
  run->CurrentRoomIndex = 2;
  EXPECT_EQ(Get().run, run);

  scope->Get<Metagame::Commons::FeatureAccessTracker>()->RecordSeenFtue(
      "night");  // the world now has fewer rooms than the run has come to
  const auto fresh = Get().run;
  EXPECT_NE(fresh, run);
  EXPECT_EQ(fresh->TotalRoomCount, 2);
  fresh->GameVersion = Version{0, 1};
  const auto next = Get().run;
  EXPECT_NE(next, fresh) << "one of another version is given up";
  next->WorldIndex = 2;
  EXPECT_EQ(Get().run->WorldIndex, 0) << "and so is one of a world that is gone";
}

// Everything around a run that it needs to be played.
struct Stage final : virtual Service,
                     IRunLoader,
                     ILoadingScreenController,
                     Feedback::IMusicManager,
                     IFtueController,
                     IFtueStepProvider,
                     IEnemyDamageProvider {
  Task<> LoadRunAsync(Load load) override {
    if (isBroken) throw std::runtime_error("a room that can't be loaded");
    calls.push_back(fmt::format("room {}", load.run->CurrentRoomIndex));
    co_return;
  }
  Task<> UnloadRunAsync(bool) override { co_return; }
  Task<> Toggle(bool enter, bool showsWay) override {
    calls.push_back(enter ? "hidden" : "shown");
    co_return;
  }
  void PlayMusic(Feedback::MusicType type, const std::shared_ptr<Sound>&) override {
    calls.push_back(type == Feedback::MusicType::Boss ? "music of the boss" : "music");
  }
  void SetTight(bool) override {}
  void SetSoft(bool) override {}
  bool HasBeenShown() const override { return isTaught; }
  Task<> ShowFtueAsync() override {
    isTaught = true;
    calls.push_back("lesson");
    co_return;
  }
  int Progress() override { return 1; }
  void Commit() override {}
  void Reset(int step) override { calls.push_back(fmt::format("step {}", step)); }
  std::vector<EnemyDamage> GetEnemyDamage(int) const override { return {}; }

  std::vector<std::string> calls;
  bool isBroken = false, isTaught = false;
};

TEST_F(RunsTest, ARoomIsReachedOnceItIsLoaded) {
  const auto stage = std::make_shared<Stage>();
  const auto progress = scope->Get<IGameProgressController>();
  const auto player = Make<PlayRunHandler>(scope->Get<IActiveRunProvider>(), stage, progress);
  const auto depart = [stage] { return stage->Toggle(true, true); };
  player->PlayRunAsync(depart).Result();
  EXPECT_THAT(stage->calls, ElementsAre("hidden", "step 1", "music", "lesson", "room 0", "shown"));
  EXPECT_EQ(progress->GetRoomInWorld(), 0);

  const auto run = Get().run;
  run->CurrentRoomIndex = 2;
  stage->calls.clear();
  player->PlayRunAsync(depart).Result();
  EXPECT_THAT(stage->calls, ElementsAre("hidden", "music", "room 2", "shown")) << "first steps are for the first room";

  run->CurrentRoomIndex = 3;
  stage->isBroken = true;
  EXPECT_THROW(player->PlayRunAsync(depart).Result(), std::runtime_error);
  EXPECT_EQ(progress->GetRoomInWorld(), 2);
}

TEST(RunMusic, BelongsToTheRoom) {
  Stage stage;
  for (const int room : {4, 5, 6}) PlayMusicOfRoom(stage, *MakeWorld(5), room);
  EXPECT_THAT(stage.calls, ElementsAre("music", "music", "music of the boss"));
}

// One process plays, the next one goes on.
TEST_F(RunsTest, TheNextProcessFindsTheRunAsItWas) {
  const auto run = Get().run;
  run->CurrentRoomIndex = 3;
  run->HealthContext.PendingRevives.push_back({0.5f, 7});
  run->ActiveModifiers.push_back(std::make_shared<FloatStatModifier>("luck", 0.1f));
  run->SelectedSkills = {{"bigger", 2}, {"a later one", 1}};
  run->SeedStates.States.push_back({SeedType::Room, 4'000'000'000u});
  run->AddSkillPoolDraw(SkillPool::Heals);
  auto operation = std::make_shared<FloatParameterOperation>();
  operation->key = "explosion_damage_radius";
  operation->value = 0.1f;
  ParameterController controller(run);
  controller.AddOperation("carrot", operation);
  run->ActiveOperations = controller.ActiveOperations();

  Files::WriteDue();
  const pid_t child = fork();
  if (child == 0) {
    scope->Get<IActiveRunRepository>()->CreateOrUpdate(run);
    Files::WriteDue();
    _exit(0);
  }
  int status = 1;
  waitpid(child, &status, 0);
  ASSERT_EQ(status, 0);
  const auto serializer = scope->Get<Persistence::ConfiguredJsonSerializer>();
  const auto read = ActiveRunRepository(serializer, Files::Private()).Get();
  ASSERT_TRUE(read);
  EXPECT_TRUE(Same(TypeOf<ActiveRun>(), run.get(), read.get())) << serializer->Serialize(read);
  EXPECT_EQ(ParameterController(read).Get("carrot", FloatParameter{"explosion_damage_radius", 1}), 1.1f);
}

// The services and the content that every run of the game is made of.
TEST_F(RunsTest, ANewPlayerStartsInTheFirstWorld) {
  Assets::Open(Files::Content());
  const auto root = Scope::Build(nullptr, [&](Builder& builder) {
    for (const char* settings : {"worlds", "world-overrides", "hero-catalogue", "enemy-damage"})
      builder.RegisterInstance(Assets::Load<Settings>(settings));
    builder.RegisterInstance(std::make_shared<DeckSettings>());
    Persistence::JsonBindings::Configure(builder);
    Metagame::Commons::FeatureBindings::Configure(builder);
    Utilities::UtilityBindings::Configure(builder);
    Players::PlayerBindings::Configure(builder);
    RootStatBindings::Configure(builder);
    RootWorldBindings::Configure(builder);
    RootProgressBindings::Configure(builder);
    RootRunBindings::Configure(builder);
    RootRouletteBindings::Configure(builder);
    builder.Register<EnemyDamageProvider>();
  });
  const auto menu = Scope::Build(root, [](Builder& builder) {
    ScopedStatBindings::Configure(builder);
    builder.Register<Drafts>();
    builder.Register<Talvero::Commons::News>();
    builder.Register<ActiveRunProvider>();
  });
  const auto [run, world] = menu->Get<IActiveRunProvider>()->GetAsync().Result();
  EXPECT_EQ(world->displayName, "Green Hills");
  EXPECT_EQ(run->Deck.Cards.size(), world->forcedRoster.size());
  EXPECT_GT(run->HealthContext.CurrentHealth, 0);
  EXPECT_TRUE(run->SkillPoints.empty()) << "the first room brings them";
  EXPECT_FALSE(root->Get<IEnemyDamageProvider>()->GetEnemyDamage(run->WorldIndex).empty());
  EXPECT_FALSE(root->Get<BaseWorldRouletteRewards>()->rewards.empty());
  EXPECT_FALSE(root->Get<DeckValidator>()->IsValid({}));
  root->Dispose();
}

TEST_F(RunsTest, ProgressOnlyGrows) {
  const auto progress = scope->Get<IGameProgressController>();
  EXPECT_EQ(progress->GetRoomInWorld(), -1);
  progress->StartRoom(0);
  const auto stored = Files::Read(Files::Private() / "GameProgress_Store.json");
  EXPECT_NE(stored->find("\"RoomInWorld\":0"), stored->npos) << "the first room is stored too: " << *stored;
  progress->StartRoom(5);
  progress->StartRoom(2);
  EXPECT_EQ(progress->GetRoomInWorld(), 5);
  progress->FinishCurrentWorld();
  progress->FinishCurrentWorld();
  progress->StartRoom(4);
  EXPECT_EQ(progress->GetCurrentWorldIndex(), 1);
  EXPECT_EQ(progress->GetRoomInWorld(), -1);
}

TEST_F(RunsTest, DamagedProgressBeginsInTheFirstWorld) {
  const auto progress = scope->Get<IGameProgressController>();
  auto damaged = std::make_shared<GameProgress>();
  damaged->Id = scope->Get<LocalPlayerProvider>()->LocalPlayerId();
  damaged->CurrentWorldIndex = -3;
  scope->Get<GameProgressRepository>()->Update(damaged);
  EXPECT_EQ(progress->GetCurrentWorldIndex(), 0);
  progress->FinishCurrentWorld();
  EXPECT_EQ(progress->GetCurrentWorldIndex(), 1);
}

TEST(Worlds, CountTheirRooms) {
  const auto world = MakeWorld(5);
  EXPECT_EQ(world->RoomCount(), 7);
  EXPECT_EQ(world->VisualRoomCount(), 6);
  EXPECT_EQ(RewardRoomConfiguration().BuildingConfiguration().TowerDifficultyRange, (IntRange{1, 3}));
}

TEST(Terrains, FitWhenAllTheirKindsAreWanted) {
  TerrainCollection terrains;
  const auto add = [&](const char* name, Flags<TerrainType> type) {
    terrains.terrains.push_back({.Name = name, .TerrainType = type, .Terrain = {}, .Difficulty = 0, .Theme = {}});
  };
  add("single", {TerrainType::Single});
  add("boss", {TerrainType::Single, TerrainType::Boss});
  add("any", {});
  std::vector<std::string> names;
  for (const TerrainMetadata* terrain : terrains.GetTerrainsByType({TerrainType::Single, TerrainType::Double}))
    names.push_back(terrain->Name);
  EXPECT_THAT(names, ElementsAre("single", "any"));
}

TEST(Towers, AreFoundByTheirSize) {
  TowerCollection towers;
  for (const auto& [name, type] :
       {std::pair("hut", TowerType::Small), {"castle", TowerType::Large}, {"shed", TowerType::Small}})
    towers.towers.push_back({.Name = name, .Type = type, .Tags = {}, .Template = {}});
  std::vector<std::string> names;
  for (const TowerMetadata* tower : towers.GetTowersForType(TowerType::Small)) names.push_back(tower->Name);
  EXPECT_THAT(names, ElementsAre("hut", "shed"));
  EXPECT_TRUE(towers.GetTowersForType(TowerType::Floater).empty());
}

TEST(GameFeatures, UnlockByWorld) {
  struct Settings final : virtual Service, IGameFeatureSettings {
    const std::vector<GameFeatureUnlock>& FeatureUnlocks() const override { return unlocks; }
    std::vector<GameFeatureUnlock> unlocks{{"shop", 3, 2}};
  };
  const auto progress = std::make_shared<HandProgress>();
  const auto features = Make<GameFeatureController>(progress, std::make_shared<Settings>());
  for (const GameFeatureState state :
       {GameFeatureState::Hidden, GameFeatureState::Locked, GameFeatureState::Unlocked}) {
    EXPECT_EQ(features->GetState("shop").state, state);
    ++progress->world;
  }
  EXPECT_EQ(features->GetState("quests").state, GameFeatureState::Unlocked);
}

TEST(CurrencyFormatter, TakesThreeDigits) {
  for (auto [value, text] : {std::pair(-5, "-5"),
                             {999, "999"},
                             {1000, "1,000"},
                             {1001, "1K"},
                             {1500, "1.5K"},
                             {12'345, "12K"},
                             {123'456, "123K"},
                             {999'994, "999K"},
                             {999'995, "1M"},
                             {999'999, "1M"},
                             {2'500'000, "2.5M"},
                             {99'999'999, "100M"},
                             {123'456'789, "123M"}})
    EXPECT_EQ(FormatShortAmount(value), text);
}

}  // namespace
}  // namespace Talvero::Ottrel::Commons
