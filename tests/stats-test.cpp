/*
 * Checks how stat values are worked out from modifiers, kept, announced over a bus and stored as
 * JSON, and how configs are picked by version. The first fixture feeds a provider from definitions
 * and modifiers held in memory, so each expected number can be worked out by hand. A provider
 * keeps what it has computed, so a test that changes modifiers must either make a new provider or
 * send a modifier on the bus. The last fixture builds real root and scene scopes around a clock
 * moved by hand, to check the game's own content and rewards that expire.
 */
#include <gmock/gmock.h>

#include "commons/Runtime/Json/json-bindings.h"
#include "engine/data/assets.h"
#include "engine/data/files.h"
#include "engine/data/json.h"
#include "game-commons/Runtime/Characters/character-configuration.h"
#include "game-commons/Runtime/Stats/base-stat-modifiers.h"
#include "game-commons/Runtime/Stats/stat-bindings.h"
#include "game-commons/Runtime/Stats/timed-stat-modifiers.h"
#include "tests/hand-clock.h"

namespace Talvero::Ottrel::Commons::inline Stats {
namespace {

using Operation = StatModifierOperation;
constexpr auto Additive = Operation::Additive, AddPercent = Operation::AddPercent, Set = Operation::Set;

// Adding here tells no bus, so a provider that already holds a value goes on giving it. Tests use
// that to tell kept values from fresh ones.
struct Source final : virtual Service, IStatModifierProvider {
  StatModifierList modifiers;
  StatModifierList Get() const override { return modifiers; }

  // The value's C++ type picks the modifier's type: 8 makes an int modifier and 8.0f a float one.
  // The returned pointer is the stored object itself, which matters where a modifier is left out
  // by identity.
  template <class T>
  std::shared_ptr<StatModifier> Add(std::string_view statId, T value, Operation operation = Additive,
                                    std::string_view ownerId = {}) {
    modifiers.push_back(std::make_shared<TypedStatModifier<T>>(statId, value, operation, ownerId));
    return modifiers.back();
  }
};

struct Definitions final : virtual Service, IStatDefinitionProvider {
  std::vector<StatDefinition> definitions;
  const std::vector<StatDefinition>& Get() const override { return definitions; }
};

struct StatsTest : testing::Test {
  // The members are declared further down but are initialised before this body runs, so
  // `definitions` can already be filled here.
  StatsTest() { definitions->definitions = {{"power", "", StatType::Int, ""}, {"luck", "", StatType::Float, ""}}; }

  const std::shared_ptr<Definitions> definitions = std::make_shared<Definitions>();
  const std::shared_ptr<Source> source = std::make_shared<Source>();
  const std::shared_ptr<StatModifierMessageBus> bus = std::make_shared<StatModifierMessageBus>();

  // Each call gives a provider with nothing kept yet, while all of them share one source and one
  // bus.
  std::shared_ptr<IStatProvider> NewStats() {
    return std::make_shared<StatProvider>(definitions, std::vector<std::shared_ptr<IStatModifierProvider>>{source},
                                          bus);
  }

  // What one scene would make of these changes.
  template <class T>
  T Result(std::vector<std::pair<Operation, T>> changes) {
    // Clearing first makes each call independent of the one before. The order of the changes is
    // preserved, which decides between several Set entries.
    source->modifiers.clear();
    for (auto& [operation, value] : changes) source->Add("power", value, operation);
    return NewStats()->Get<T>("power");
  }
};

TEST_F(StatsTest, AddsThenMultipliesThenRounds) {
  EXPECT_EQ(Result<int>({}), 0);
  // Set overrides the rest: neither the 10 added before it nor the 50 percent after it shows in
  // the 7.
  EXPECT_EQ(Result<int>({{Additive, 10}, {Set, 3}, {Set, 7}, {AddPercent, 50}}), 7) << "the last one set wins";
  EXPECT_EQ(Result<int>({{Additive, 10}, {AddPercent, 5}}), 10) << "10.5 rounds to even";
  EXPECT_EQ(Result<int>({{Additive, 5}, {AddPercent, 50}}), 8) << "7.5 rounds to even";
  // 11.5 goes to the even 12, whereas a product even slightly below it would give 11, so the
  // precision of the calculation shows in the result.
  EXPECT_EQ(Result<int>({{Additive, 10}, {AddPercent, 15}}), 12) << "11.5 in single precision";
  // 100 * (1 - 1.5) is -50: a whole number is not held at zero.
  EXPECT_EQ(Result<int>({{Additive, 100}, {AddPercent, -150}}), -50);
  // Percentages are summed before multiplying: 2 * (1 + 0.5 + 0.5) is 4, where compounding them
  // would give 4.5.
  EXPECT_EQ(Result<float>({{Additive, 2}, {AddPercent, 50}, {AddPercent, 50}}), 4);
  // Each end of a range takes its own end of the percentage: 1 * 1.5 and 2 * 2.
  EXPECT_EQ(Result<FloatRange>({{Additive, {1, 2}}, {AddPercent, {50, 100}}}), (FloatRange{1.5f, 4}));
  EXPECT_THROW(Result<int>({{Additive, INT_MAX}, {Additive, 1}}), std::overflow_error);
}

TEST_F(StatsTest, WholeRangesGrowByWholeTimes) {
  // For whole ranges the factor itself is rounded, half to even, before it multiplies the ends. 50
  // percent gives 1.5, so 2 and {20, 40}; 30 gives 1.3, so 1; 250 gives 3.5, so 4; -50 gives 0.5,
  // so 0.
  for (const auto& [percent, result] : std::vector<std::pair<int, IntRange>>{
           {50, {20, 40}}, {30, {10, 20}}, {150, {20, 40}}, {250, {40, 80}}, {-50, {0, 0}}})
    EXPECT_EQ(Result<IntRange>({{Additive, {10, 20}}, {AddPercent, {percent, percent}}}), result) << percent;
}

TEST_F(StatsTest, AnOwnerSeesOnlyItsOwnModifiers) {
  source->Add("luck", 1.0f);
  source->Add("luck", 2.0f, Additive, "carrot");
  source->Add("luck", 4.0f, Additive, "coconut");
  source->Add("luck", 8, Additive, "carrot");  // of another type
  const auto stats = NewStats();
  // Without an owner the float modifiers of all owners count, 1 + 2 + 4. With an owner the unowned
  // 1 is left out as well, and an owner that has none gets 0, not an error.
  EXPECT_EQ(stats->Get<float>("luck"), 7);
  EXPECT_EQ(stats->Get<float>("luck", "carrot"), 2);
  EXPECT_EQ(stats->Get<float>("luck", "bamboo"), 0);
}

TEST_F(StatsTest, AValueIsKeptUntilAModifierOfItIsSent) {
  source->Add("luck", 1.0f);
  const auto own = source->Add("luck", 2.0f, Additive, "carrot");
  const auto stats = NewStats();
  EXPECT_EQ(stats->Get<float>("luck"), 3);
  EXPECT_EQ(stats->Get<float>("luck", "carrot"), 2);

  const auto more = source->Add("luck", 10.0f);
  source->Add("luck", 20.0f, Additive, "carrot");
  // `own` was counted long ago, so the message adds nothing itself: it makes the provider read the
  // source again for that stat and owner. Carrot becomes 2 + 20, while the total without an owner
  // stays at the kept 3 until an unowned modifier is sent, then becomes 1 + 2 + 10 + 20.
  bus->Send(*own);
  EXPECT_EQ(stats->Get<float>("luck"), 3);
  EXPECT_EQ(stats->Get<float>("luck", "carrot"), 22);
  bus->Send(*more);
  EXPECT_EQ(stats->Get<float>("luck"), 33);
}

TEST_F(StatsTest, CanBeAskedWithMoreOrFewerModifiers) {
  const auto skill = source->Add("power", 5);
  source->Add("power", 5);
  const auto stats = NewStats();
  EXPECT_EQ(stats->GetWithoutModifiers<int>("power", {skill}), 5) << "only this one, though another looks the same";
  // The extra modifiers join those of the source for this one call: (5 + 5) * 2 is 20. The one for
  // luck has no effect on power.
  EXPECT_EQ(stats->Get<int>("power", {std::make_shared<IntStatModifier>("power", 100, AddPercent),
                                      std::make_shared<IntStatModifier>("luck", 7)}),
            20);
  EXPECT_EQ(stats->Get<int>("power"), 10) << "neither was kept";
}

TEST_F(StatsTest, FailsForWhatIsNotDefined) {
  const auto stats = NewStats();
  // Caught by hand because the message is checked too; FAIL covers the case where nothing is
  // thrown.
  try {
    stats->Get<int>("charm");
    FAIL();
  } catch (const std::out_of_range& error) {
    EXPECT_STREQ(error.what(), "Stat with ID 'charm' is not defined.");
  }
}

TEST_F(StatsTest, TheBusTellsThoseOfTheStatAndOwner) {
  std::vector<std::string> heard;
  const auto listener = std::make_shared<Source>();
  // A listener for a stat without an owner hears only unowned modifiers, so the carrot one skips
  // it. The listener for everything is told first, although it was added last.
  bus->OnModified("power").Add(*listener, [&](auto&) { heard.push_back("power"); });
  bus->OnModified("power", "carrot").Add(*listener, [&](auto&) { heard.push_back("power of carrots"); });
  bus->OnModified().Add(*listener, [&](const StatModifier& modifier) { heard.push_back("any " + modifier.StatId); });
  bus->Send(IntStatModifier("power", 1));
  bus->Send(IntStatModifier("luck", 1));
  bus->Send(IntStatModifier("power", 1, Additive, "carrot"));
  EXPECT_THAT(heard, testing::ElementsAre("any power", "power", "any luck", "any power", "power of carrots"));
}

TEST(StatModifiers, HaveOneFormInFiles) {
  StatModifiers modifiers{{std::make_shared<IntStatModifier>("power", 5),
                           std::make_shared<IntRangeStatModifier>("coins", IntRange{0, 5}, AddPercent, "carrot")}};
  const std::string text = WriteJson(modifiers);
  // An empty owner is written as null, and the range's Min of 0 is left out.
  EXPECT_EQ(text,
            R"({"Modifiers":[{"StatId":"power","OwnerId":null,"Operation":"Additive","Type":"Int","Value":5},)"
            R"({"StatId":"coins","OwnerId":"carrot","Operation":"AddPercent","Type":"IntRange","Value":{"Max":5}}]})");
  EXPECT_EQ(WriteJson(ReadJson<StatModifiers>(text)), text);

  const auto read = [](std::string_view text) { return ReadJson<std::shared_ptr<StatModifier>>(text); };
  // Value comes before Type here, so the reader can't depend on key order. The whole number 2
  // becomes a float because of Type, an operation may be given as a number in text, and OwnerId
  // may be absent.
  const auto whole = read(R"({"Value": 2, "Type": "Float", "Operation": "1", "StatId": "luck"})");
  EXPECT_EQ(whole->GetValue(), StatValue(2.0f));
  EXPECT_EQ(whole->Operation, AddPercent);
  for (const char* wrong :
       {R"({"StatId": "luck", "Operation": "addpercent", "Type": "Int", "Value": 1})",
        R"({"StatId": "luck", "Operation": "Set", "Type": "7", "Value": 1})",
        R"({"StatId": "luck", "Operation": "Set", "Type": "Int"})", R"({"StatId": "luck", "Type": "Int", "Value": 1})"})
    EXPECT_ANY_THROW(read(wrong)) << wrong;
  const auto misspelled = Json::ParseAuthored(
      R"({"statId": "luck", "owner": "carrot", "operation": "Set", "type": "Int", "value": 1})", "stats");
  EXPECT_ANY_THROW(ReadAuthored<std::shared_ptr<StatModifier>>(misspelled))
      << "a misspelled owner would change every hero";
}

TEST(Versions, CompareByWhatIsGiven) {
  const auto version = [](std::string_view text) { return Engine::TextForm<Version>::Read(text); };
  EXPECT_LT(version("1.2"), version("1.2.0"));
  EXPECT_LT(version("1.2.9.9"), version("1.10"));
  EXPECT_EQ(Engine::TextForm<Version>::Write(version("1.2.30")), "1.2.30");
  for (const char* wrong : {"", "1", "1.", "1.2.", "1.2.3.4.5", "1.-2", "1.2b", "1.99999999999"})
    EXPECT_THROW(version(wrong), std::invalid_argument) << wrong;
}

TEST(VersionedConfigs, HoldFromOneVersionToAnother) {
  const auto folder = Files::Data() / "versions";
  const auto write = [&](const std::string& name, const char* from, const char* to) {
    // Doubled braces are fmt's escape for literal ones. The trailing comment makes the test also
    // require that config files may contain comments.
    Files::Write(
        folder / "prices" / (name + ".json"),
        fmt::format(R"({{"MinVersion": "{}", "MaxVersion": "{}", "Config": ["{}"]}} // ever)", from, to, name));
  };
  write("new", "1.5", "2.0");
  write("old", "1.0", "2.0");
  write("short", "1.0", "1.5");
  Assets::Open(folder);
  {
    // The inner block destroys the provider before other assets are opened below.
    const AddressableVersionedConfigProvider<std::vector<std::string>> prices("prices");
    using Names = std::vector<std::vector<std::string>>;
    // Both ends are inclusive: 1.5 is the last version of "short" and the first of "new". 1.5.0
    // ranks just above 1.5, so "short" drops out on the next line.
    EXPECT_EQ(prices.Get({1, 5}), (Names{{"short"}, {"old"}, {"new"}}));
    EXPECT_EQ(prices.Get({1, 5, 0}), (Names{{"old"}, {"new"}}));
    EXPECT_EQ(prices.Get({2, 1}), Names());
  }
  EXPECT_EQ((VersionedConfig<int>{{{1, 5}, {2, 0}}, 3}).ToJson(),
            R"({"MinVersion":"1.5","MaxVersion":"2.0","Config":3})");
  // Assets are opened for the whole process, and later tests load the hero catalogue from the
  // game's content.
  Assets::Open(Files::Content());
}

// The game's own stats, as a scene has them.
struct StatContentTest : testing::Test {
  // Belongs to the fixture, not to a scope, so the time that a test has set carries over when
  // Start builds a new root.
  const std::shared_ptr<HandClock> clock = std::make_shared<HandClock>(MakeDate(2026, 12, 23, std::chrono::hours(10)));
  std::shared_ptr<Scope> root, scene;

  StatContentTest() { Start(); }
  ~StatContentTest() override {
    // Timed modifiers outlast a disposed root, so without this they would reach the next test.
    root->Get<TimedStatModifiersRepository>()->DeleteAll();
    root->Dispose();
  }

  // Called again, this acts as a restart: the old root goes and only stored data carries over. The
  // scene must be rebuilt too, because it is a child of that root.
  void Start() {
    if (root) root->Dispose();
    root = Scope::Build(nullptr, [&](Builder& builder) {
      builder.RegisterInstance(clock);
      Talvero::Commons::Persistence::JsonBindings::Configure(builder);
      RootStatBindings::Configure(builder);
    });
    scene = Scope::Build(root, ScopedStatBindings::Configure);
  }
  int Health() { return scene->Get<IStatProvider>()->Get<int>(StatIds::MAX_HEALTH); }
};

TEST_F(StatContentTest, EveryStatIsDefinedAsCodeReadsIt) {
  using namespace StatIds;
  std::map<std::string_view, StatType> read{{PICKUP_HEAL_AMOUNT, StatType::FloatRange}};
  for (const auto id :
       {ATTACK_POWER, MAX_HEALTH, STARTING_SHIELD, START_HEALTH_OVERRIDE, SPLIT_SHOT_COUNT, MULTI_SHOT_COUNT,
        PICKUP_SHIELD_AMOUNT, ADDITIONAL_STARTING_SKILLS, SKILL_REROLLS, HERO_REROLLS, ROULETTE_SPINS})
    read[id] = StatType::Int;
  for (const auto id : {AIM_LINE_LENGTH, THROW_MULTIPLIER, MISS_CHANCE, LUCK, TOMATO_EXPLODE_CHANCE,
                        WOOD_SCORE_MULTIPLIER, STONE_SCORE_MULTIPLIER, ICE_SCORE_MULTIPLIER, STATIC_SCORE_MULTIPLIER,
                        ENEMY_SCORE_MULTIPLIER, HEART_PICKUP_SPAWN_RATE, SHIELD_PICKUP_SPAWN_RATE, ANGEL_HEAL_AMOUNT,
                        CACHINKO_BALL_VALUE, CHARACTER_MASS, CHARACTER_BOUNCINESS, CHARACTER_SIZE})
    read[id] = StatType::Float;

  std::map<std::string_view, StatType> defined;
  for (const auto& definition : root->Get<IStatDefinitionProvider>()->Get()) defined[definition.Id] = definition.Type;
  // Comparing whole maps fails on a stat missing from either side as well as on a differing type.
  EXPECT_EQ(defined, read);
  for (const auto& modifier : root->Get<VersionedBaseStatModifierProvider>()->Get())
    EXPECT_TRUE(read.contains(modifier->StatId) && read[modifier->StatId] == modifier->Type()) << modifier->StatId;
}

TEST_F(StatContentTest, EveryHeroHasWeightAndSize) {
  // A read for an owner ignores unowned modifiers, so every hero needs its own mass, size and
  // bounciness; a default for all would leave these at 0.
  const auto stats = scene->Get<IStatProvider>();
  const auto heroes = Assets::Load<CharacterCollection>("hero-catalogue");
  EXPECT_FALSE(heroes->characters.empty());
  for (const auto& hero : heroes->characters)
    for (const auto stat : {StatIds::CHARACTER_MASS, StatIds::CHARACTER_SIZE, StatIds::CHARACTER_BOUNCINESS})
      EXPECT_GT(stats->Get<float>(stat, hero->id), 0) << hero->id << stat;
  // A modifier whose owner matches no hero would simply never count, so a mistyped id shows up
  // only here.
  for (const auto& modifier : root->Get<VersionedBaseStatModifierProvider>()->Get())
    EXPECT_TRUE(modifier->OwnerId.empty() || heroes->TryGetCharacter(modifier->OwnerId)) << modifier->OwnerId;
  EXPECT_GT(stats->Get<float>(StatIds::THROW_MULTIPLIER), 0);
}

TEST_F(StatContentTest, ATimedRewardCountsAtOnceAndUntilItExpires) {
  const auto reward = std::make_shared<TimedStatModifierReward>();
  reward->statModifier = std::make_shared<IntStatModifier>(StatIds::MAX_HEALTH, 50, AddPercent);
  reward->span = std::chrono::hours(2);
  // This read also makes the scene's provider keep the old value, so the check after the claim
  // proves that claiming refreshes it.
  const int before = Health();
  const auto claimer = scene->Get<Metagame::Commons::IExternalRewardClaimer>();
  EXPECT_TRUE(claimer->CanClaim(*reward));
  EXPECT_FALSE(claimer->CanClaim(Talvero::Commons::ResourceReward()));
  claimer->ClaimAsync(reward);
  // Multiplying first matters, as 3 / 2 alone is 1 in whole numbers. The result fits only while
  // max health has no other percentage modifier, because percentages are summed.
  EXPECT_EQ(Health(), before * 3 / 2);

  clock->now += reward->span;
  Start();
  EXPECT_EQ(Health(), before * 3 / 2) << "the last moment counts, after a restart too";
  clock->now += std::chrono::seconds(1);
  // A new scene under the same root starts without kept values, so it sees that the reward has
  // expired. The restart after it checks that the expired entry is gone from the repository as
  // well.
  scene = Scope::Build(root, ScopedStatBindings::Configure);
  EXPECT_EQ(Health(), before);
  Start();
  EXPECT_TRUE(root->Get<TimedStatModifiersRepository>()->GetAll().empty());
}

}  // namespace
}  // namespace Talvero::Ottrel::Commons::inline Stats
