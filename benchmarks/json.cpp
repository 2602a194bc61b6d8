// A large stored record, read and written again, beside the plain library on the same text.
#include "engine/data/json.h"

#include <benchmark/benchmark.h>

#include <nlohmann/json.hpp>

namespace Warehouse {
using namespace Engine;

BOOST_DEFINE_ENUM_CLASS(State, New, Opened, Sold)

class Good : public Object {
 public:
  std::string id;
  int64_t amount = 0;
  float price = 0;
  State state = State::New;
  DateTime updated{};
  bool listed = false;
  std::vector<int> sizes;
  std::map<std::string, int> counts;
  DESCRIBE(Good, (), id, amount, price, state, updated, listed, sizes, counts)
};
REGISTER(Good)

class Crate : public Good {
 public:
  std::vector<std::shared_ptr<Good>> goods;
  DESCRIBE(Crate, (Good), goods)
};
REGISTER(Crate)

std::string LargeText() {
  Crate crate;
  for (int i = 0; i < 2000; i++) {
    auto good = i % 10 ? std::make_shared<Good>() : std::make_shared<Crate>();
    good->id = fmt::format("good_number_{}", i);
    good->amount = i * 7919;
    good->price = i * 0.37f;
    good->state = State(i % 3);
    good->updated = MakeDate(2026, 1 + i % 12, 1 + i % 28);
    good->listed = i % 2;
    good->sizes = {i, i + 1, i + 2};
    good->counts = {{"red", i}, {"blue", 2 * i}};
    crate.goods.push_back(good);
  }
  return WriteJson(crate);
}

void JsonRoundTripRecord(benchmark::State& state) {
  const auto text = LargeText();
  for (auto _ : state)
    if (WriteJson(ReadJson<Crate>(text)) != text) state.SkipWithError("the text changed");
  state.SetBytesProcessed(state.iterations() * text.size());
}
BENCHMARK(JsonRoundTripRecord)->Unit(benchmark::kMillisecond);

void JsonRoundTripPlainLibrary(benchmark::State& state) {
  const auto text = LargeText();
  for (auto _ : state)
    if (nlohmann::ordered_json::parse(text).dump() != text) state.SkipWithError("the text changed");
  state.SetBytesProcessed(state.iterations() * text.size());
}
BENCHMARK(JsonRoundTripPlainLibrary)->Unit(benchmark::kMillisecond);

}  // namespace Warehouse
