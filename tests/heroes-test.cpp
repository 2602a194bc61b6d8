// The player's heroes, from a new player's first ones to the last star.
#include <gmock/gmock.h>

#include "commons/Runtime/Bootstrap/data-migration.h"
#include "engine/data/files.h"
#include "engine/data/preferences.h"
#include "game-commons/Runtime/Characters/hero-gacha.h"
#include "tests/collection.h"

namespace Talvero::Ottrel::Commons {
namespace {

using testing::ElementsAre;

struct HeroesTest : testing::Test, Collection {
  PlayerCharacter& Hero(const std::string& id) { return *root->Get<PlayerCharacterRepository>()->Get(id); }
  void SetShards(const std::string& id, int amount) {
    auto token = root->Get<HeroTokenRepository>()->Get(id);
    if (!token) token = std::make_shared<HeroToken>();
    token->Id = id;
    token->Amount = amount;
    root->Get<HeroTokenRepository>()->Update(token);
  }
  int Attack() { return menu->Get<IStatProvider>()->Get<int>(StatIds::ATTACK_POWER); }

  std::shared_ptr<PlayerCharacterProvider> heroes = root->Get<PlayerCharacterProvider>();
  std::shared_ptr<CharacterController> controller = menu->Get<CharacterController>();
  std::shared_ptr<CharacterUpgradeAvailability> availability = root->Get<CharacterUpgradeAvailability>();
  const CharacterUpgrades& upgrades = *root->Get<CharacterUpgrades>();
  const HeroPullDefaults& shards = *root->Get<HeroPullDefaults>();
};

TEST_F(HeroesTest, ANewPlayerHasHeroesForADeck) {
  int unlocked = 0;
  for (const auto& hero : root->Get<CharacterCollection>()->characters)
    unlocked += heroes->HasUnlockedCharacter(hero->id);
  EXPECT_GE(unlocked, DeckSettings().totalDeckSize);
  EXPECT_FALSE(heroes->HasUnlockedCharacter("hotcrossbun"));
  EXPECT_FALSE(heroes->HasUnlockedCharacter("banana"));
  EXPECT_EQ(heroes->GetSorted().size(), heroes->GetCharacters().size()) << "also without any gold";
}

// Lists that name every hero: one who is left out has no weight, or can hardly grow.
TEST_F(HeroesTest, EachHasWeightAndBlueprints) {
  const auto stats = menu->Get<IStatProvider>();
  for (const auto& hero : root->Get<CharacterCollection>()->characters) {
    EXPECT_GT(stats->Get<float>(StatIds::CHARACTER_MASS, hero->id), 0) << hero->id;
    EXPECT_GT(stats->Get<float>(StatIds::CHARACTER_SIZE, hero->id), 0) << hero->id;
    for (const char* list : {"worlds/world-rewards.json", "rewards/ResourceGachaConfigurations.json",
                             "harvest/IdleHarvestFeatureConfiguration.json"})
      EXPECT_THAT(*Files::Read(Files::Content() / list), testing::HasSubstr('"' + hero->upgradeCurrency + '"')) << list;
  }
}

TEST_F(HeroesTest, WhoWasWelcomedWhileTheGameEndedIsCountedAtTheNextStart) {
  int unlocked = 0;
  root->Get<QuestMessageBus>()->Progress.Add(*heroes,
                                             [&](QuestType type, int) { unlocked += type == QuestType::UnlockHeroes; });
  SetShards("hotcrossbun", 10);
  const int before = Attack();
  for (int start = 0; start < 2; ++start) controller->Initialize();
  EXPECT_TRUE(heroes->HasUnlockedCharacter("hotcrossbun"));
  EXPECT_GT(Attack(), before);
  EXPECT_EQ(unlocked, 1);
}

// A later version may add shards to those that everyone begins with.
TEST(HeroShards, ThatComeWithTheGameUnlockAHeroWithoutAWord) {
  int told = 0;
  Collection player([&](Scope& root) {
    const auto news = root.Get<Talvero::Commons::News>();
    news->On<HeroUnlocked>().Add(*news, [&](const HeroUnlocked&) { ++told; });
    const auto hero = std::make_shared<PlayerCharacter>();
    hero->Id = "carrot";
    root.Get<PlayerCharacterRepository>()->Create(hero);
  });
  EXPECT_TRUE(player.root->Get<PlayerCharacterProvider>()->HasUnlockedCharacter("carrot"));
  EXPECT_EQ(told, 0);
}

TEST_F(HeroesTest, LevelsCostGoldAndBlueprintsAndMakeThePlayerStronger) {
  const auto& next = upgrades.Levels[0];
  const int before = Attack();
  Give("gold", next.GoldCost);
  Give("carrot_blueprint", next.BlueprintCost - 1);
  EXPECT_FALSE(controller->PurchaseCharacterLevel("carrot"));
  EXPECT_EQ(Amount("gold"), next.GoldCost);
  Give("carrot_blueprint", 1);
  const CharacterStats& stats = heroes->GetStats("carrot");
  EXPECT_EQ(heroes->GetSorted().at(0)->Id, "carrot") << "who can grow comes first";
  EXPECT_EQ(controller->PurchaseCharacterLevel("carrot"), &stats);
  EXPECT_EQ(stats.Level, 1);
  EXPECT_EQ(Amount("gold") + Amount("carrot_blueprint"), 0);
  EXPECT_EQ(Attack(), before + next.AttackBoost);
  EXPECT_FALSE(controller->PurchaseCharacterLevel("carrot"));

  Hero("carrot").Level = int(upgrades.Levels.size());
  Give("gold", 1'000'000);
  Give("carrot_blueprint", 1'000'000);
  EXPECT_FALSE(controller->PurchaseCharacterLevel("carrot")) << "there is no further level";
}

TEST_F(HeroesTest, StarsNeedShardsAndALevel) {
  const auto& second = upgrades.StarLevels.at(2);
  SetShards("carrot", shards.upgradeCosts.at(Rarity::Common)[1]);
  Hero("carrot").Level = second.LevelRequired - 2;
  EXPECT_FALSE(controller->PurchaseCharacterStar("carrot"));
  Hero("carrot").Level = second.LevelRequired - 1;
  const int before = Attack();
  const CharacterStats* stats = controller->PurchaseCharacterStar("carrot");
  ASSERT_TRUE(stats);
  EXPECT_EQ(stats->Stars, 2);
  EXPECT_EQ(Attack() - before, stats->TotalAttack - stats->BaseAttack);
  EXPECT_EQ(ShardsOf(*root->Get<HeroTokenRepository>(), "carrot"), shards.upgradeCosts.at(Rarity::Common)[1]);
  EXPECT_FALSE(controller->PurchaseCharacterStar("carrot"));

  Hero("carrot").Level = int(upgrades.Levels.size());
  Hero("carrot").ConfirmedStars = upgrades.MaxStars();
  SetShards("carrot", 1'000'000);
  EXPECT_FALSE(availability->CanAffordStar("carrot"));
}

TEST_F(HeroesTest, UnlockingAddsAHeroToThePlayersStrength) {
  const int before = Attack();
  EXPECT_FALSE(controller->UnlockCharacter("banana"));
  const CharacterStats* stats = controller->UnlockCharacter("pomegranate");
  ASSERT_TRUE(stats);
  EXPECT_EQ(Attack(), before + stats->TotalAttack);
  Hero("pomegranate").ConfirmedStars = 3;
  EXPECT_FALSE(controller->UnlockCharacter("pomegranate"));
  EXPECT_EQ(Hero("pomegranate").ConfirmedStars, 3) << "who is unlocked keeps all stars";
}

TEST(HeroShards, TellTheWayToTheNextStar) {
  HeroPullDefaults defaults;
  defaults.upgradeCosts[Rarity::Common] = {10, 30, 60};
  const auto way = [&](int stars, int tokens) {
    const ShardProgress cost = defaults.GetCost(Rarity::Common, stars, tokens);
    return std::array{cost.remainder, cost.tokensInLevel, cost.previousLevelTokens, cost.nextLevelTokens,
                      cost.maxLevel};
  };
  EXPECT_THAT(way(0, 4), ElementsAre(4, 10, 0, 10, 3));
  EXPECT_THAT(way(1, 25), ElementsAre(15, 20, 10, 30, 3));
  EXPECT_THAT(way(3, 75), ElementsAre(30, 30, 30, 60, 3)) << "at the top the last way stays full";
}

// Players from before there were shards keep their stars, and get none of a new player's shards.
TEST(HeroMigration, StarsBecomeShardsOnce) {
  struct Old {
    const char* version;
    int stars, shards, expectedShards, expectedStars;
  };
  const auto defaults = Talvero::Commons::ReadConfig<HeroPullDefaults>("HeroPullDefaults");
  const std::vector<int>& costs = defaults->upgradeCosts.at(Rarity::Common);
  for (const Old& old : {Old{"1.4.9", 3, 0, costs[2], 3}, Old{"1.4.9", 3, costs[2] + 1, costs[2] + 1, 0},
                         Old{"1.4.9", 1, 0, costs[0], 1}, Old{"1.5.0", 3, 0, 0, 0}}) {
    Collection player([&](Scope& root) {
      const auto first = std::make_shared<Metagame::Commons::TrackedFeature>();
      first->Id = "first_play";
      first->Flags.push_back({"FeatureAccessed", old.version});
      root.Get<Metagame::Commons::TrackedFeaturesRepository>()->Create(first);
      const auto hero = std::make_shared<PlayerCharacter>();
      hero->Id = "watermelon";
      hero->Stars = old.stars;
      root.Get<PlayerCharacterRepository>()->Create(hero);
      const auto token = std::make_shared<HeroToken>();
      token->Id = "watermelon";
      token->Amount = old.shards;
      root.Get<HeroTokenRepository>()->Create(token);
    });
    const auto hero = player.root->Get<PlayerCharacterRepository>()->Get("watermelon");
    hero->ConfirmedStars = 0;
    const auto migration = player.root->Get<Talvero::Commons::IDataMigrationStep>();
    if (migration->IsNecessary()) migration->MigrateData();
    EXPECT_FALSE(migration->IsNecessary());
    EXPECT_EQ(ShardsOf(*player.root->Get<HeroTokenRepository>(), "watermelon"), old.expectedShards) << old.version;
    EXPECT_EQ(hero->ConfirmedStars, old.expectedStars) << old.version;
  }
}

TEST_F(HeroesTest, DraftsAlwaysOfferSomeoneWhoCanBePicked) {
  const auto drafts = menu->Get<DraftController>();
  std::vector<std::string> picked;
  for (int i = 0; i < 8; ++i) {
    const auto draft = drafts->GetNextDraft(picked);
    EXPECT_TRUE(heroes->HasUnlockedCharacter(draft.at(0)));
    EXPECT_EQ(std::set(draft.begin(), draft.end()).size(), draft.size());
    if (i < 5) EXPECT_EQ(std::ranges::count(picked, draft[0]), 0);
    if (i < 4) EXPECT_EQ(draft.size(), 4);
    picked.insert(picked.begin(), draft[0]);
  }
}

TEST_F(HeroesTest, OthersAreOthersAsLongAsThereAreAny) {
  const auto drafts = menu->Get<DraftController>();
  std::vector<std::string> picked;
  for (int i = 0; i < 4; ++i) {
    const auto draft = drafts->GetNextDraft(picked), others = drafts->GetNextDraft(picked, draft);
    EXPECT_EQ(std::ranges::count(draft, others.at(0)), drafts->HasOthers(picked, draft) ? 0 : 1);
    const auto repeated = std::ranges::count_if(others, [&](auto& id) { return std::ranges::count(draft, id); });
    EXPECT_LE(repeated, i + 1);  // seven heroes in all, four at once
    picked.insert(picked.begin(), draft[0]);
  }
}

TEST_F(HeroesTest, SeededDecksAreTheSameForEveryoneWhoHasTheirHeroes) {
  const auto decks = menu->Get<SeededDeckBuilder>();
  const auto deal = [&](int count) {
    std::vector<std::string> ids;
    for (const Card& card : decks->BuildWithSeed(7, count).Cards) ids.push_back(card.CharacterId);
    return ids;
  };
  const auto before = deal(9);
  EXPECT_EQ(before.size(), 5);
  EXPECT_EQ(deal(0).size(), 1);
  controller->UnlockCharacter("pomegranate");
  auto after = deal(9);
  EXPECT_EQ(std::erase(after, "pomegranate"), 1);
  EXPECT_EQ(after, before);
}

}  // namespace
}  // namespace Talvero::Ottrel::Commons
