#include <gmock/gmock.h>

#include <fstream>

#include "commons/Runtime/Json/json-bindings.h"
#include "commons/Runtime/Players/player.h"
#include "engine/log.h"

namespace Talvero::Commons::inline Persistence {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class Coin : public StringIdEntityBase {
 public:
  int worth = 0;
  DESCRIBE(Coin, (StringIdEntityBase), worth)
};
REGISTER(Coin)
using Coins = JsonFileRepository<std::string, Coin>;

class Crown : public StringIdEntityBase {
 public:
  int jewels = 0;
  DESCRIBE(Crown, (StringIdEntityBase), jewels)
};
REGISTER(Crown)
using Crowns = UniqueJsonFileRepository<std::string, Crown>;

std::shared_ptr<Coin> MakeCoin(const char* id, int worth) {
  auto coin = std::make_shared<Coin>();
  coin->Id = id;
  coin->worth = worth;
  return coin;
}

struct RecordsTest : testing::Test {
  RecordsTest() { std::filesystem::remove_all(folder); }
  ~RecordsTest() override { std::filesystem::remove_all(folder); }

  std::shared_ptr<Coins> OpenCoins() { return std::make_shared<Coins>(serializer, clock, folder); }
  std::shared_ptr<Crowns> OpenCrowns() { return std::make_shared<Crowns>(serializer, folder); }
  std::string Text(const char* file) const { return Files::Read(folder / file).value_or("no file"); }

  const std::filesystem::path folder = std::filesystem::temp_directory_path() / "drenwick-records-test";
  const std::shared_ptr<IJsonSerializer> serializer = std::make_shared<ConfiguredJsonSerializer>();
  const std::shared_ptr<Utilities::IDateTimeProvider> clock = std::make_shared<Utilities::SystemDateTimeProvider>();
};

std::vector<std::string> Ids(const Coins& coins) {
  std::vector<std::string> ids;
  for (const auto& coin : coins.GetAll()) ids.push_back(coin->Id);
  return ids;
}

TEST_F(RecordsTest, ListsKeepEveryChange) {
  auto coins = OpenCoins();
  EXPECT_FALSE(coins->Exists());
  coins->Create(MakeCoin("gold", 10));
  coins->Update(MakeCoin("silver", 5));
  EXPECT_THROW(coins->Create(MakeCoin("gold", 1)), std::invalid_argument);
  coins->Update(MakeCoin("gold", 12));
  coins->Get("silver")->worth = 6;
  coins->PersistChanges();

  coins = OpenCoins();
  EXPECT_THAT(Ids(*coins), ElementsAre("gold", "silver"));
  EXPECT_EQ(coins->Get("gold")->worth, 12);
  EXPECT_GT(coins->Get("gold")->Updated, DateTime());
  EXPECT_EQ(coins->Get("silver")->worth, 6);
  EXPECT_EQ(coins->Get("Gold"), nullptr);
  coins->Delete(std::vector<std::string>{"silver", "copper"});
  coins->Delete(MakeCoin("gold", 0));
  EXPECT_EQ(Text("Coin_Store.json"), "[]");
}

TEST_F(RecordsTest, ADamagedFileIsSetAside) {
  for (const char* damaged : {"", "[", "[{\"Id\":7}]", "[null]", "{}", "\xff\xfe", "[{\"Id\":\"gold\"}"}) {
    std::filesystem::create_directories(folder);
    std::ofstream(folder / "Coin_Store.json") << damaged;
    const int errors = Log::ErrorCount();
    const auto coins = OpenCoins();
    EXPECT_TRUE(coins->GetAll().empty()) << damaged;
    if (!*damaged) continue;
    EXPECT_EQ(Log::ErrorCount(), errors + 1) << damaged;
    EXPECT_EQ(Text("Coin_Store.json.damaged"), damaged);
    coins->Create(MakeCoin("gold", 1));
    EXPECT_THAT(Text("Coin_Store.json"), HasSubstr("gold"));
  }
}

TEST_F(RecordsTest, ASingleRecordMayBeGone) {
  auto crowns = OpenCrowns();
  auto crown = std::make_shared<Crown>();
  crown->Id = "king";
  crowns->CreateOrUpdate(crown);
  auto other = std::make_shared<Crown>();
  other->Id = "queen";
  EXPECT_THROW(crowns->CreateOrUpdate(other), std::invalid_argument);
  EXPECT_EQ(OpenCrowns()->Get()->Id, "king");
  crowns->Delete();
  EXPECT_EQ(Text("Crown_Store.json"), "");
  const int errors = Log::ErrorCount();
  EXPECT_EQ(OpenCrowns()->Get(), nullptr);
  EXPECT_EQ(Log::ErrorCount(), errors);
}

TEST_F(RecordsTest, TransactionsGoBack) {
  auto coins = OpenCoins();
  coins->Create(MakeCoin("gold", 1));
  coins->Begin();
  coins->Create(MakeCoin("silver", 1));
  coins->Rollback();
  EXPECT_THAT(Ids(*OpenCoins()), ElementsAre("gold"));
  EXPECT_THROW(Coins(serializer, clock, folder / "records.json"), std::invalid_argument);
}

TEST_F(RecordsTest, ThePlayerIsMadeOnce) {
  const std::filesystem::path before = Files::Data();
  Files::SetData(folder);
  std::string id;
  for (int start = 0; start < 2; ++start) {
    const auto scope = Scope::Build(nullptr, [](Builder& builder) {
      JsonBindings::Configure(builder);
      Players::PlayerBindings::Configure(builder);
    });
    const std::string now = scope->Get<Players::IPlayerProvider>()->LocalPlayerId();
    EXPECT_EQ(now.size(), 36);
    if (start) EXPECT_EQ(now, id);
    id = now;
    scope->Dispose();
  }
  Files::SetData(before);
}

}  // namespace
}  // namespace Talvero::Commons::inline Persistence
