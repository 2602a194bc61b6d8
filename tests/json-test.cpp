#include "engine/data/json.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <limits>

namespace Pantry {
using namespace Engine;
using testing::HasSubstr;

enum class Taste : int64_t { Plain, Sweet, Hot = 1LL << 40 };
BOOST_DESCRIBE_ENUM(Taste, Plain, Sweet, Hot)

struct Span {
  int min = 1, max = 9;
  DESCRIBE(Span, (), min, max)
};
REGISTER(Span)

class Food : public Object {
 public:
  std::string name = "food";
  virtual int Weight() const = 0;
  DESCRIBE(Food, (), name)
};
REGISTER(Food)

class Bread : public Food {
 public:
  int Weight() const override { return slices; }
  uint16_t slices = 12;
  DESCRIBE(Bread, (Food), slices)
};
REGISTER(Bread)

class Jam : public Food {
 public:
  int Weight() const override { return 1; }
  Taste taste = Taste::Sweet;
  DESCRIBE(Jam, (Food), taste)
};
REGISTER(Jam)

// Has a JSON form of its own: "3 kg".
class Parcel : public Object {
 public:
  int weight = 0;
  Json ToJson() const { return fmt::format("{} kg", weight); }
  static std::shared_ptr<Parcel> FromJson(const Json& json) {
    auto parcel = std::make_shared<Parcel>();
    parcel->weight = std::stoi(json.AsText());
    return parcel;
  }
  DESCRIBE(Parcel, (), weight)
};
REGISTER(Parcel)

class Shelf : public Object {
 public:
  bool open = true;
  int8_t tiny = 0;
  int64_t count = -1;
  uint64_t seed = 0;
  float weight = 0;
  double exact = 0;
  std::string label = "empty";
  Taste taste = Taste::Plain;
  DateTime filled{};
  TimeSpan keeps = std::chrono::hours(2);
  Span span{2, 9};
  std::vector<int> numbers{1, 2};
  std::vector<Span> spans;
  std::map<std::string, float> prices;
  std::map<Taste, int> tastes;
  std::map<int8_t, int> rows;
  std::optional<int> limit;
  std::shared_ptr<Food> best;
  std::vector<std::shared_ptr<Food>> foods;
  std::vector<std::shared_ptr<Bread>> breads;
  std::shared_ptr<Parcel> parcel;
  Vec2 place{0, 0};
  Color color;
  DESCRIBE(Shelf, (), open, tiny, count, seed, weight, exact, label, taste, filled, keeps, span, numbers, spans, prices,
           tastes, rows, limit, best, foods, breads, parcel, place, color)
};
REGISTER(Shelf)

std::string ErrorOf(const std::function<void()>& act) {
  try {
    act();
  } catch (const std::exception& error) {
    return error.what();
  }
  return "no error";
}

TEST(Json, FreshRecordIsEmptyAndReadsBackAsConstructed) {
  EXPECT_EQ(WriteJson(Shelf()), "{}");
  EXPECT_EQ(ReadJson<Shelf>("{}").label, "empty");
}

// A member is left out when it equals a fresh record's, not when it is zero: nothing may come back changed.
TEST(Json, WhatDiffersFromFreshIsWrittenAndReadBack) {
  const std::pair<std::function<void(Shelf&)>, std::string> cases[] = {
      {[](Shelf& s) { s.open = false; }, R"({"open":false})"},
      {[](Shelf& s) { s.tiny = -128; }, R"({"tiny":-128})"},
      {[](Shelf& s) { s.count = 0; }, R"({"count":0})"},
      {[](Shelf& s) { s.count = std::numeric_limits<int64_t>::min(); }, R"({"count":-9223372036854775808})"},
      {[](Shelf& s) { s.seed = ~0ull; }, R"({"seed":18446744073709551615})"},
      {[](Shelf& s) { s.weight = 0.1f; }, R"({"weight":0.1})"},
      {[](Shelf& s) { s.weight = 5; }, R"({"weight":5})"},
      {[](Shelf& s) { s.weight = -0.0f; }, R"({"weight":-0.0})"},
      {[](Shelf& s) { s.exact = 1e300; }, R"({"exact":1e+300})"},
      {[](Shelf& s) { s.label = ""; }, R"({"label":""})"},
      {[](Shelf& s) { s.label = "a\"\\\n\x01 \xC3\xA9"; }, "{\"label\":\"a\\\"\\\\\\n\\u0001 \xC3\xA9\"}"},
      {[](Shelf& s) { s.taste = Taste::Hot; }, R"({"taste":"Hot"})"},
      {[](Shelf& s) { s.taste = Taste(7); }, R"({"taste":7})"},
      {[](Shelf& s) { s.filled = MakeDate(2026, 12, 23); }, R"({"filled":"2026-12-23T00:00:00.0000000Z"})"},
      {[](Shelf& s) { s.keeps = {}; }, R"({"keeps":"00:00:00"})"},
      {[](Shelf& s) {
         s.span = {1, 9};
       },
       R"({"span":{"min":1}})"},
      {[](Shelf& s) { s.numbers.clear(); }, R"({"numbers":[]})"},
      {[](Shelf& s) { s.numbers = {0}; }, R"({"numbers":[0]})"},
      {[](Shelf& s) {
         s.spans = {{1, 9}, {2, 3}};
       },
       R"({"spans":[{},{"min":2,"max":3}]})"},
      {[](Shelf& s) {
         s.prices = {{"b", 0.0f}, {"a\"", 2.5f}};
       },
       R"({"prices":{"a\"":2.5,"b":0}})"},
      {[](Shelf& s) {
         s.tastes = {{Taste::Hot, 1}, {Taste::Plain, 0}, {Taste(7), 3}};
       },
       R"({"tastes":{"Plain":0,"7":3,"Hot":1}})"},
      {[](Shelf& s) {
         s.rows = {{-5, 1}, {12, 2}};
       },
       R"({"rows":{"-5":1,"12":2}})"},
      {[](Shelf& s) { s.limit = 0; }, R"({"limit":0})"},
      {[](Shelf& s) { s.best = std::make_shared<Jam>(); }, R"({"best":{"$type":"Pantry.Jam, tests"}})"},
      {[](Shelf& s) {
         s.foods = {nullptr, std::make_shared<Bread>()};
       },
       R"({"foods":[null,{"$type":"Pantry.Bread, tests"}]})"},
      {[](Shelf& s) { s.breads = {std::make_shared<Bread>()}; }, R"({"breads":[{}]})"},
      {[](Shelf& s) { s.parcel = std::make_shared<Parcel>(), s.parcel->weight = 3; }, R"({"parcel":"3 kg"})"},
      {[](Shelf& s) { s.place.y = 2; }, R"({"place":{"y":2}})"},
  };
  for (auto& [change, text] : cases) {
    Shelf shelf;
    change(shelf);
    EXPECT_EQ(WriteJson(shelf), text);
    const auto read = ReadJson<Shelf>(text);
    EXPECT_TRUE(Same(TypeOf<Shelf>(), &shelf, &read)) << text;
  }
}

TEST(Json, WhatCannotBeWrittenReadsBackAsFresh) {
  Shelf shelf;
  shelf.weight = std::numeric_limits<float>::quiet_NaN();
  shelf.label = "cut \xE2\x82";
  const auto text = WriteJson(shelf);
  EXPECT_EQ(text, R"({"weight":null,"label":"cut ��"})");
  EXPECT_EQ(ReadJson<Shelf>(text).weight, 0);
}

TEST(Json, StoredTextMayHoldMoreThanTheRecord) {
  const auto shelf = ReadJson<Shelf>(R"({"gone":{"a":[1]},"count":2.0,"taste":"1","label":null,"count":3})");
  EXPECT_EQ(shelf.count, 3);
  EXPECT_EQ(shelf.taste, Taste::Sweet);
  EXPECT_EQ(shelf.label, "empty");
}

TEST(Json, ListsOfRecordsAndEmptyTexts) {
  const auto shelves = ReadJson<std::vector<std::shared_ptr<Shelf>>>(R"([{"count":5},{}])");
  ASSERT_EQ(shelves.size(), 2u);
  EXPECT_EQ(WriteJson(shelves), R"([{"count":5},{}])");
  EXPECT_EQ(ReadJson<std::shared_ptr<Shelf>>(""), nullptr);
  EXPECT_TRUE(ReadJson<std::vector<Span>>("").empty());
}

TEST(Json, StoredTextErrorsTellWhatIsWrong) {
  const std::pair<std::string, std::string> cases[] = {
      {"{\"count\":1", "line 1: syntax error"},
      {"{\"count\":1}}", "line 1: syntax error"},
      {"{\"a\":1,\n\"count\":\"x\"}", "line 2: expected a whole number, found \"x\" (Shelf.count)"},
      {R"({"count":1.5})", "expected a whole number, found 1.5"},
      {R"({"count":18446744073709551615})", "expected a whole number"},
      {R"({"seed":-1})", "expected a whole number from 0 on"},
      {R"({"tiny":128})", "128 is too large here (Shelf.tiny)"},
      {R"({"taste":"sweet"})", "\"sweet\" is none of Plain, Sweet, Hot"},
      {R"({"filled":"yesterday"})", "Shelf.filled"},
      {R"({"spans":[{},{"min":[]}]})", "expected a whole number, found [] (Shelf.spans[1].min)"},
      {R"({"prices":{"egg":"2"}})", "(Shelf.prices.egg)"},
      {R"({"tastes":{"Sour":2}})", "line 1: \"Sour\" is none of Plain"},
      {R"({"rows":{"200":2}})", "line 1: \"200\" is no whole number that fits here"},
      {R"({"best":{}})", "must tell which Food"},
      {R"({"best":{"$type":"Pantry.Food, tests"}})", "must tell which Food"},
      {R"({"best":{"$type":"Pantry.Span, tests"}})", "is no Food"},
      {R"({"best":{"$type":"Pantry.Cake, tests"}})", "is no Food"},
      {R"({"best":{"$type":"Jam"}})", "is no Food"},
      {R"({"best":"Jam"})", "expected an object"},
      {"{\"label\":\"\xFF\"}", "invalid"},
      {R"({"exact":1e999})", "line 1"},
      {std::string(1000, '['), "nested too deep"},
  };
  for (auto& [text, error] : cases) EXPECT_THAT(ErrorOf([&] { ReadJson<Shelf>(text); }), HasSubstr(error)) << text;
}

TEST(Json, AuthoredTextIsReadStrictly) {
  auto read = [](std::string_view text) {
    Shelf shelf;
    ReadAuthored(TypeOf<Shelf>(), &shelf, Json::ParseAuthored(text, "shelf.json"),
                 [](const Json& json, const Type&, void*) { json.Fail("there is no such asset"); });
    return shelf;
  };
  const auto shelf = read(R"({
    // Comments help.
    "place": [3, 4], "color": "#ff000080", /* short forms */
    "best": { "$type": "Jam", "taste": "Hot" }, "span": { "max": 4 }
  })");
  EXPECT_EQ(shelf.place, Vec2(3, 4));
  EXPECT_EQ(shelf.color, (Color{1, 0, 0, 128 / 255.0f}));
  EXPECT_EQ(static_cast<Jam&>(*shelf.best).taste, Taste::Hot);
  EXPECT_EQ(shelf.span.min, 2);
  EXPECT_EQ(shelf.span.max, 4);

  const std::pair<std::string, std::string> cases[] = {
      {"{\n\"count\": 1,\n\n\"cuont\": 2 }", "shelf.json:4: Shelf has no field \"cuont\""},
      {"{\n\"count\": 1\n,\"count\": 2 }", "shelf.json:3: \"count\" is there twice"},
      {"{\"label\": null}", "shelf.json:1: expected a text, found null (Shelf.label)"},
      {"{\"best\":\n\"Foods/Jam\"}", "shelf.json:2: there is no such asset (Shelf.best)"},
      {"{\"best\":\n{\"$type\": \"Cake\"}}", "shelf.json:2: no class \"Cake\" is registered (Shelf.best)"},
      {"{\"foods\": [\nnull]}", "shelf.json:2: a Food is missing here (Shelf.foods)"},
      {"{\"place\": [1, 2, 3]}", "has only 2"},
      {"{\"color\": \"red\"}", "shelf.json:1: \"red\" is no colour"},
      {"{\"count\": 1,}", "shelf.json:1: syntax error"},
  };
  for (auto& [text, error] : cases) EXPECT_THAT(ErrorOf([&] { read(text); }), HasSubstr(error)) << text;
}

TEST(Json, PlainValuesKeepTheirOrderAndPrintAsTheyWere) {
  const std::string text = R"({"z":[1,-2,18446744073709551615,0.5,true,null],"a":{"text":"é"}})";
  const auto json = Json::Parse(text);
  EXPECT_EQ(json.Print(), text);
  EXPECT_EQ(json["a"]["text"].AsText(), "é");
  EXPECT_EQ(json.Find("b"), nullptr);
  EXPECT_THAT(ErrorOf([&] { json["a"]["x"]; }), HasSubstr("\"x\" is missing"));
  EXPECT_EQ(Json(Json::Members{{"n", 5}, {"list", Json::List{1, "two", false}}}).Print(),
            R"({"n":5,"list":[1,"two",false]})");
}

}  // namespace Pantry
