/*
 * Stores small records as JSON files and checks what comes back. Most tests change a repository
 * and then open a second one over the same folder, so that what they compare has passed through
 * the file and not just through memory. Others put damaged or random text where the file belongs
 * and expect a refusal, a copy or a clear error. The last ones look at a missing document and at
 * the id of an installation.
 */
#include <gmock/gmock.h>

#include <fstream>
#include <random>

#include "commons/Runtime/Engine/local-id.h"
#include "commons/Runtime/Json/json-bindings.h"
#include "tests/errors.h"
#include "tests/make.h"
#include "tests/own-data.h"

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

class RareCoin : public Coin {
 public:
  int year = 1712;
  DESCRIBE(RareCoin, (Coin), year)
};
REGISTER(RareCoin)

BOOST_DEFINE_ENUM_CLASS(Lid, Flat, Round)

class Chest : public StringIdEntityBase {
 public:
  std::vector<std::shared_ptr<Coin>> coins;
  std::map<std::string, int> counts;
  std::optional<Guid> key;
  float weight = 1;
  Lid lid = Lid::Flat;
  DESCRIBE(Chest, (StringIdEntityBase), coins, counts, key, weight, lid)
};
REGISTER(Chest)

class Stamp : public CompositeIdEntityBase<std::string, std::string> {
 public:
  using Base = CompositeIdEntityBase<std::string, std::string>;
  DESCRIBE(Stamp, (Base))
};
REGISTER(Stamp)

std::shared_ptr<Coin> MakeCoin(const char* id, int worth) {
  auto coin = std::make_shared<Coin>();
  coin->Id = id;
  coin->worth = worth;
  return coin;
}

struct RecordsTest : testing::Test, OwnData {
  std::shared_ptr<Coins> OpenCoins() { return std::make_shared<Coins>(serializer, clock, folder); }
  std::shared_ptr<Crowns> OpenCrowns() { return std::make_shared<Crowns>(serializer, folder); }
  // A missing file gives words of its own, since an empty one is a result that a test expects.
  std::string Text(const std::string& file) const { return Files::Read(folder / file).value_or("no file"); }

  const std::shared_ptr<ConfiguredJsonSerializer> serializer = std::make_shared<ConfiguredJsonSerializer>();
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
  // Update adds a record whose id is new, whereas Create refuses an id that is there already.
  coins->Update(MakeCoin("silver", 5));
  EXPECT_THROW(coins->Create(MakeCoin("gold", 1)), std::invalid_argument);
  coins->Update(MakeCoin("gold", 12));
  // A change made straight in the stored record, without Update; PersistChanges has to bring it
  // into the file.
  coins->Get("silver")->worth = 6;
  coins->PersistChanges();

  coins = OpenCoins();
  // Gold keeps its place, although it was replaced after silver came.
  EXPECT_THAT(Ids(*coins), ElementsAre("gold", "silver"));
  EXPECT_EQ(coins->Get("gold")->worth, 12);
  EXPECT_GT(coins->Get("gold")->Updated, DateTime());
  EXPECT_EQ(coins->Get("silver")->worth, 6);
  EXPECT_EQ(coins->Get("Gold"), nullptr);
  coins->Delete(std::vector<std::string>{"silver", "copper"});
  coins->Create(MakeCoin("a coin with a long name", 1));
  coins->Delete(MakeCoin("gold", 0));
  coins->Create(MakeCoin("another", 1));
  // The id handed over belongs to the very record that goes, so Delete must not count on it once
  // the record is freed.
  coins->Delete(coins->GetAll()[0]->Id);
  EXPECT_THAT(Ids(*coins), ElementsAre("another"));
  coins->DeleteAll();
  EXPECT_EQ(Text("Coin_Store.json"), "[]");
}

TEST_F(RecordsTest, ADamagedFileIsSetAside) {
  // Some are broken JSON, others sound JSON of the wrong shape, such as null for a coin or a
  // number for its Id. Five million brackets would exhaust the stack of a parser that goes one
  // call deeper for each.
  const std::string texts[] = {"",
                               "[",
                               "[{\"Id\":\"gold\"},null]",
                               "{}",
                               "[{\"Id\":7}]",
                               "[{\"Id\":\"gold\"}",
                               "\xff\xfe",
                               std::string(100, '\0'),
                               std::string(5'000'000, '['),
                               "[{\"Id\":\"" + std::string(5'000'000, 'x')};
  for (const std::string& damaged : texts) {
    std::filesystem::create_directories(folder);
    std::ofstream(folder / "Coin_Store.json") << damaged;
    const auto coins = OpenCoins();
    // The first round has nothing to fall back on; the later ones get the gold coin stored at the
    // end of the round before.
    EXPECT_EQ(coins->GetAll().size(), &damaged == texts ? 0 : 1) << "there is a copy";
    EXPECT_EQ(TakeErrors(), 1) << damaged.substr(0, 40);
    // The address gives the index, which is why the loop takes references. The first file set
    // aside has no number, the second ends in 2, the tenth in 10.
    const std::string aside = &damaged == texts ? "" : std::to_string(&damaged - texts + 1);
    EXPECT_TRUE(Text("Coin_Store.json.damaged" + aside) == damaged) << damaged.substr(0, 40);
    coins->Update(MakeCoin("gold", 1));
    EXPECT_THAT(Text("Coin_Store.json"), HasSubstr("gold"));
    Files::WriteDue();
  }
}

// Such as a disk that fails for a moment, or another one's rights.
TEST_F(RecordsTest, AFileThatCannotBeReadIsLeftAlone) {
  // A folder in the place of the file: it exists, but cannot be read as one. Opening must throw
  // and not take this for damage.
  std::filesystem::create_directories(folder / "Crown_Store.json");
  EXPECT_ANY_THROW(OpenCrowns());
  EXPECT_TRUE(std::filesystem::exists(folder / "Crown_Store.json"));
}

// A text with a few changes at random places, such as a broken disk or a curious player makes.
std::string Mutated(std::string text, std::minstd_rand& random) {
  static const std::string pieces[] = {"null",  "[", "]",  "{",    "}",    "\"",   ",",          ":",         "-",
                                       "1e999", "0", "\\", "\\u0", "\xff", "true", "4294967296", "\"$type\":"};
  for (int changes = 1 + random() % 3; changes > 0; --changes) {
    // The + 1 allows the very end of the text and avoids a division by zero when the text is
    // empty.
    const size_t at = random() % (text.size() + 1);
    // Of eight values one cuts the text off, two erase, two repeat a part of it and three insert a
    // piece.
    switch (random() % 8) {
      case 0:
        text.resize(at);
        break;
      case 1:
      case 2:
        text.erase(at, 1 + random() % 10);
        break;
      case 3:
      case 4:
        text.insert(at, text.substr(random() % (text.size() + 1), random() % 40));
        break;
      default:
        text.insert(at, pieces[random() % std::size(pieces)]);
    }
  }
  return text;
}

// Any text in a file is read or refused; and what was read can be stored.
TEST_F(RecordsTest, NoTextBreaksTheReader) {
  // Filled with the awkward cases: a derived coin, a null pointer, a count of 0. The Chest() in
  // the list below adds empty collections and a missing key.
  Chest chest;
  chest.Id = "old chest";
  chest.Updated = MakeDate(2026, 12, 23);
  chest.coins = {MakeCoin("gold", 3), std::make_shared<RareCoin>(), nullptr};
  chest.counts = {{"silver", 5}, {"copper", 0}};
  chest.key = Guid::New();
  chest.weight = 2.5;
  chest.lid = Lid::Round;
  const std::string text = WriteJson(std::vector<Chest>{chest, Chest(), chest});

  std::minstd_rand random(1);
  int read = 0;
  for (int i = 0; i < 5000; ++i) {
    const std::string mutated = Mutated(text, random);
    for (const bool authored : {false, true}) try {
        const auto chests = authored ? ReadAuthored<std::vector<Chest>>(Json::ParseAuthored(mutated, "chests.json"))
                                     : serializer->Deserialize<std::vector<Chest>>(mutated);
        serializer->Deserialize<std::vector<Chest>>(serializer->Serialize(chests));
        ++read;
      } catch (const std::runtime_error& error) {
        // The message must not carry the whole text along. An exception that is no runtime_error
        // is not caught here and fails the test.
        ASSERT_LT(std::string(error.what()).size(), 1000u);
      }
  }
  EXPECT_GT(read, 100);
  // 5000 texts for two readers make 10000 attempts, so more than 1000 must have been refused: the
  // changes do hurt.
  EXPECT_LT(read, 9000);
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
  // An empty file means no record here, whereas the list of coins takes it for damage.
  EXPECT_EQ(OpenCrowns()->Get(), nullptr);
}

TEST_F(RecordsTest, IdsMayHaveTwoParts) {
  using Stamps = JsonFileRepository<CompositeId<std::string, std::string>, Stamp>;
  // The first round stores the stamp; the second opens the folder anew and must find it there.
  for (const char* stored : {"", "again"}) {
    Stamps stamps(serializer, clock, folder);
    if (!*stored) {
      auto stamp = std::make_shared<Stamp>();
      stamp->Id = {"france", "blue"};
      stamps.Create(stamp);
    }
    EXPECT_NE(stamps.Get({"france", "blue"}), nullptr);
    // The order of the parts counts, and an empty part does not stand for any other.
    EXPECT_EQ(stamps.Get({"blue", "france"}), nullptr);
    EXPECT_EQ(stamps.Get({"", "blue"}), nullptr);
  }
}

TEST_F(RecordsTest, TransactionsGoBack) {
  auto coins = OpenCoins();
  coins->Create(MakeCoin("gold", 1));
  coins->Begin();
  coins->Create(MakeCoin("silver", 1));
  coins->Rollback();
  EXPECT_THAT(Ids(*OpenCoins()), ElementsAre("gold"));
  // The last argument is the folder, so a path that looks like a file is refused.
  EXPECT_THROW(Coins(serializer, clock, folder / "records.json"), std::invalid_argument);
}

TEST_F(RecordsTest, AMissingDocumentIsToldByName) {
  // Building the scope without the document is no error yet; Get is what must throw.
  const auto scope = Scope::Build(nullptr, RegisterJsonConfig<Coin>);
  try {
    scope->Get<Coin>();
    ADD_FAILURE();
  } catch (const std::runtime_error& error) {
    EXPECT_THAT(error.what(), HasSubstr("Config with address Coin not found"));
  }
  scope->Dispose();
}

struct EarlierVersion final : virtual Service, IDeprecatedLocalIdProvider {
  std::optional<std::string> TryGet() const override { return id; }
  std::optional<std::string> id;
};

TEST_F(RecordsTest, AnInstallationKeepsItsId) {
  const auto earlier = std::make_shared<EarlierVersion>();
  // A new provider each time, so an id that lasts must come from the earlier version or from the
  // keychain.
  const auto get = [&] { return Make<LocalIdProvider>(earlier)->Get(); };

  earlier->id = "from before";
  EXPECT_EQ(get(), "from before");
  EXPECT_EQ(KeychainPlugin::Load("TalveroLocalId"), "") << "it stays where it was";
  // Blanks count as no id in both places. A new one is made, with the 36 characters of a
  // hyphenated GUID, and the next provider must find it again.
  earlier->id = " ";
  KeychainPlugin::Save("TalveroLocalId", "  ");
  const std::string id = get();
  EXPECT_EQ(id.size(), 36u);
  EXPECT_EQ(get(), id);
  Make<LocalIdProvider>(earlier)->Delete();
  EXPECT_NE(get(), id);
}

}  // namespace
}  // namespace Talvero::Commons::inline Persistence
