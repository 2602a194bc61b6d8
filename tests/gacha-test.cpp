// Packs of heroes and talents, and what the player gets from them.
#include <gmock/gmock.h>

#include "game-commons/Runtime/Characters/hero-gacha.h"
#include "tests/collection.h"

namespace Talvero::Ottrel::Commons {
namespace {

using testing::ElementsAre;

// What can be drawn is told by the test.
struct SurpriseBox final : GachaPullController {
  explicit SurpriseBox(std::shared_ptr<GachaPullDefaults> defaults)
      : GachaPullController(GachaType::Hero, "box_", defaults) {}
  bool ValidatePriority(std::string_view id) const override { return id == "promised"; }
  void AddOptions(int pullsBefore) override {
    before = pullsBefore;
    for (const auto& [rarity, id] : things) AddOption(rarity, {.Id = id});
  }
  std::vector<std::pair<Rarity, std::string>> things;
  int before = 0;
};

struct GachaTest : testing::Test, Collection {
  GachaTest() {
    for (const Rarity rarity : {Rarity::Common, Rarity::Rare, Rarity::Epic, Rarity::Legendary})
      defaults->drawCounts[rarity] = {2, 2};
    defaults->drawWeight = {{Rarity::Common, 1}};
    forced->pulls = {{"other", {1, 1}}, {"promised", {5, 5}}};
    scope = Scope::Build(root, [this](Builder& builder) {
      builder.RegisterInstance(defaults);
      builder.RegisterInstance(forced);
      builder.Register<SurpriseBox>().AsSelf();
    });
    box = scope->Get<SurpriseBox>();
    box->things = {{Rarity::Common, "common"}, {Rarity::Epic, "epic"}, {Rarity::Legendary, "legendary"}};
  }
  std::string Draw() {
    const auto result = box->Pull();
    return result ? result->Id : "";
  }

  const std::shared_ptr<GachaPullDefaults> defaults = std::make_shared<GachaPullDefaults>();
  const std::shared_ptr<ForcedGachaPulls> forced = std::make_shared<ForcedGachaPulls>();
  std::shared_ptr<Scope> scope;
  std::shared_ptr<SurpriseBox> box;
};

TEST_F(GachaTest, WhatWasPromisedComesFirstAndOnce) {
  defaults->pityCounters = {{Rarity::Epic, 0.25f}};
  EXPECT_EQ(box->GuaranteedIn(Rarity::Epic), 5);
  const auto first = box->Draw();
  EXPECT_EQ(first->Id, "promised");
  EXPECT_EQ(first->Amount, 5);
  EXPECT_EQ(box->GuaranteedIn(Rarity::Epic), 5) << "the player hasn't got it yet";
  box->Given();
  EXPECT_EQ(box->GuaranteedIn(Rarity::Epic), 4) << "it counts for nothing else";
  EXPECT_EQ(Draw(), "common");
  EXPECT_EQ(box->before, 0);
  Draw();
  EXPECT_EQ(box->before, 1);
}

TEST_F(GachaTest, WhatIsLongOverdueMustCome) {
  defaults->pityCounters = {{Rarity::Legendary, 0.25f}, {Rarity::Epic, 0.25f}, {Rarity::Rare, 0.25f}};
  Draw();
  std::vector<std::string> drawn;
  for (int i = 0; i < 6; ++i) drawn.push_back(Draw());
  EXPECT_THAT(drawn, ElementsAre("common", "common", "common", "legendary", "epic", "common"))
      << "two that are due come one after the other, as they are listed";
  EXPECT_TRUE(box->GuaranteedIn(Rarity::Epic));
  EXPECT_FALSE(box->GuaranteedIn(Rarity::Rare)) << "nothing rare is left to wait for";
  EXPECT_FALSE(box->GuaranteedIn(Rarity::Common)) << "it comes by chance only";

  box->things.erase(box->things.begin());
  defaults->pityCounters.clear();
  EXPECT_EQ(Draw(), "") << "what is left never comes by chance";
}

TEST_F(GachaTest, CountsDownOneByOneToWhatMustCome) {
  for (const int turns : {4, 10, 25}) {
    defaults->pityCounters = {{Rarity::Legendary, 1.0f / static_cast<float>(turns)}};
    while (Draw() != "legendary") continue;
    for (int left = turns; left > 0; --left) {
      ASSERT_EQ(box->GuaranteedIn(Rarity::Legendary), left) << turns;
      ASSERT_EQ(Draw(), left > 1 ? "common" : "legendary") << turns;
    }
  }
}

// As players open packs: what was told at any time came in time, and sometimes not a pull earlier.
TEST_F(GachaTest, ComesWhenItWasGuaranteedAtTheLatest) {
  defaults->drawWeight = {{Rarity::Common, 88}, {Rarity::Epic, 9}, {Rarity::Legendary, 3}};
  defaults->pityCounters = {{Rarity::Epic, 0.1f}, {Rarity::Legendary, 0.04f}};
  forced->pulls.clear();
  for (const auto& [rarity, id] : {std::pair(Rarity::Epic, "epic"), std::pair(Rarity::Legendary, "legendary")}) {
    std::map<int, int> latest;  // by what was told: how many pulls it took
    std::vector<int> told;      // since it came last
    for (int pull = 0; pull < 40'000; ++pull) {
      told.push_back(box->GuaranteedIn(rarity).value());
      if (Draw() != id) continue;
      for (size_t i = 0; i < told.size(); ++i)
        latest[told[i]] = std::max(latest[told[i]], static_cast<int>(told.size() - i));
      told.clear();
    }
    for (const auto& [opens, pulls] : latest) EXPECT_EQ(pulls, opens) << id;
  }
}

TEST_F(GachaTest, ChanceFollowsTheWeights) {
  defaults->drawWeight = {{Rarity::Common, 60}, {Rarity::Rare, 28}, {Rarity::Epic, 2}};
  defaults->pityCounters = {{Rarity::Epic, 0.1f}};
  box->things = {{Rarity::Common, "common"}, {Rarity::Rare, "rare"}, {Rarity::Epic, "epic"}};
  Draw();
  std::map<std::string, int> drawn;
  int sinceEpic = 0;
  for (int i = 0; i < 100'000; ++i) {
    const std::string id = Draw();
    ++drawn[id];
    sinceEpic = id == "epic" ? 0 : sinceEpic + 1;
    ASSERT_LT(sinceEpic, 10) << "the tenth must be one";
  }
  EXPECT_NEAR(1.0 * drawn["common"] / drawn["rare"], 60.0 / 28, 0.05);
  EXPECT_GT(drawn["epic"], 10'000);
}

TEST_F(GachaTest, HeroesComeUntilTheyHaveAllStars) {
  const auto gacha = menu->Get<HeroGachaController>();
  const auto tokens = root->Get<HeroTokenRepository>();
  const HeroPullDefaults& costs = *root->Get<HeroPullDefaults>();
  int pulls = 0;
  while (const auto result = gacha->Pull()) {
    ASSERT_LT(++pulls, 10'000);
    auto token = tokens->Get(result->Id);
    if (!token) token = std::make_shared<HeroToken>();
    token->Id = result->Id;
    EXPECT_LT(token->Amount,
              costs.upgradeCosts.at(root->Get<CharacterCollection>()->TryGetCharacter(result->Id)->rarity).back());
    token->Amount += result->Amount;
    tokens->Update(token);
  }
  EXPECT_EQ(tokens->GetAll().size(), root->Get<CharacterCollection>()->characters.size());
}

TEST_F(GachaTest, TalentsGrowWithTheirCopies) {
  const auto talents = menu->Get<PlayerTalentController>();
  const auto health = [&] { return menu->Get<IStatProvider>()->Get<int>(StatIds::MAX_HEALTH); };
  const auto& costs = root->Get<TalentCardDefaults>()->upgradeCosts.at(Rarity::Common);
  const auto& values = dynamic_cast<const IntTalentLevels&>(*root->Get<TalentCards>()->Get("thick-skin")->TalentLevels);
  const int before = health();
  std::vector<QuestType> progress;
  root->Get<QuestMessageBus>()->Progress.Add(*talents, [&](QuestType type, int) { progress.push_back(type); });

  EXPECT_EQ(talents->GetState("thick-skin"), GachaCardState::Hidden);
  EXPECT_EQ(talents->AddTalentCount("thick-skin", 1), 1);
  EXPECT_EQ(health(), before + values.LevelValues[0]);
  EXPECT_EQ(talents->AddTalentCount("thick-skin", costs[2] - 1), 3);
  EXPECT_EQ(health(), before + values.LevelValues[2]);
  EXPECT_THAT(progress, ElementsAre(QuestType::DrawTalent, QuestType::DrawTalent));
  EXPECT_EQ(talents->AddTalentCount("thick-skin", 1'000), int(costs.size()));
  EXPECT_EQ(talents->GetState("thick-skin"), GachaCardState::Max);
  EXPECT_FALSE(talents->CanUpgrade("thick-skin"));
}

TEST(TalentCards, LevelsFollowTheirThresholds) {
  TalentCardDefaults defaults;
  defaults.upgradeCosts = {{Rarity::Common, {1, 3, 6}}, {Rarity::Mythical, {1, 2, 4}}};
  TalentCard card;
  const auto levels = [&](std::vector<int> counts) {
    for (int& count : counts) count = card.GetLevel(count, defaults);
    return counts;
  };
  EXPECT_THAT(levels({0, 1, 2, 3, 6, 9}), ElementsAre(0, 1, 1, 2, 3, 3));
  card.LevelCosts = {2, 5};
  EXPECT_EQ(card.GetState(1, defaults), GachaCardState::Discovered);
  EXPECT_EQ(card.GetLevel(1, defaults), 0);
  card.Rarity = Rarity::Mythical;
  card.LevelCosts = {4};
  EXPECT_THAT(levels({3, 4, 9}), ElementsAre(0, 3, 3)) << "it has one level, and that is the third";
}

TEST(TalentCards, TellWhatTheyDoInWholeNumbersOrPercent) {
  const auto levels = std::make_shared<FloatTalentLevels>();
  levels->LevelValues = {0.1f, 0.125f, 0.0125f, 0.999f, 1.5f, 7};
  TalentCard card;
  card.DisplayName = "+{0}";
  card.TalentLevels = levels;
  std::vector<std::string> texts;
  for (int level = 1; level <= 6; ++level) texts.push_back(card.Description(level));
  EXPECT_THAT(texts, ElementsAre("+10%", "+12.5%", "+1.25%", "+99.9%", "+2", "+7"));
  const auto less = std::make_shared<IntTalentLevels>();
  less->LevelValues = {-2};
  card.TalentLevels = less;
  card.DisplayName = "{0} throws";
  EXPECT_EQ(card.Description(1), "-2 throws");
}

// A card must have a value for every level, and all that can be drawn an amount and steps.
TEST(GachaContent, IsComplete) {
  const auto cards = Talvero::Commons::ReadConfig<TalentCards>("TalentCards");
  const auto talents = Talvero::Commons::ReadConfig<TalentCardDefaults>("TalentCardDefaults");
  const auto heroes = Talvero::Commons::ReadConfig<HeroPullDefaults>("HeroPullDefaults");
  for (const TalentCard& card : cards->configurations) {
    EXPECT_EQ(cards->Get(card.Id), &card) << card.Id << " is there twice";
    const auto& levels = *card.TalentLevels;
    const size_t values = dynamic_cast<const IntTalentLevels*>(&levels)
                              ? dynamic_cast<const IntTalentLevels&>(levels).LevelValues.size()
                              : dynamic_cast<const FloatTalentLevels&>(levels).LevelValues.size();
    EXPECT_EQ(values, card.Thresholds(*talents).size()) << card.Id;
  }
  for (const GachaPullDefaults* defaults :
       {static_cast<GachaPullDefaults*>(talents.get()), static_cast<GachaPullDefaults*>(heroes.get())})
    for (const auto& [rarity, weight] : defaults->drawWeight) {
      EXPECT_GT(defaults->drawCounts.at(rarity).Min, 0);
      const auto& costs = defaults->upgradeCosts.at(rarity);
      EXPECT_TRUE(std::ranges::is_sorted(costs));
    }
  for (const auto& [rarity, costs] : heroes->upgradeCosts) EXPECT_EQ(costs.size(), 5) << "as many as stars";
}

}  // namespace
}  // namespace Talvero::Ottrel::Commons
