// What the common services cost.
#include <benchmark/benchmark.h>

#include "commons/Runtime/Json/json-bindings.h"
#include "commons/Runtime/News/news.h"
#include "commons/Runtime/PlayerResources/player-resources.h"
#include "commons/Runtime/Utilities/Numerics/random.h"
#include "commons/Runtime/Utilities/utility-bindings.h"

namespace Talvero::Commons {
namespace {

void SeededDraw(benchmark::State& state) {
  const auto random = RandomFactory().Create(1);
  for (auto _ : state) benchmark::DoNotOptimize(random->Next(0, 100));
}
BENCHMARK(SeededDraw);

// Of one resource among those that a player has, with the write to the disk.
void BalanceChange(benchmark::State& state) {
  const auto resources = Assets::Load<ConfigAssetResourceRepository>("resources");
  const auto scope = Scope::Build(nullptr, [&](Builder& builder) {
    builder.RegisterInstance(resources);
    JsonBindings::Configure(builder);
    PlayerBindings::Configure(builder);
    UtilityBindings::Configure(builder);
    builder.Register<News>();
    PlayerResourceBindings::Configure(builder);
  });
  const auto store = scope->Get<PlayerResourceHandler>();
  for (const std::string& id : resources->Ids()) store->Update(id, 1);
  for (auto _ : state) store->Update("gold", 1);
  scope->Dispose();
}
BENCHMARK(BalanceChange)->Unit(benchmark::kMicrosecond);

void ReadListFile(benchmark::State& state) {
  const auto folder = Files::Data() / "records";
  const auto serializer = std::make_shared<ConfiguredJsonSerializer>();
  const auto clock = std::make_shared<SystemDateTimeProvider>();
  std::vector<std::shared_ptr<PlayerResource>> balances;
  for (int i = 0; i < 10'000; ++i) {
    auto balance = std::make_shared<PlayerResource>();
    balance->PlayerId = Guid::New().ToText();
    balance->ResourceId = "gold";
    balance->Id = balance->PlayerId + "_gold";
    balance->Updated = clock->UtcNow();
    balance->Amount = i;
    balances.push_back(balance);
  }
  Files::Write(folder / "PlayerResource_Store.json", serializer->Serialize(balances));
  for (auto _ : state)
    if (PlayerResourceRepository(serializer, clock, folder).GetAll().size() != balances.size())
      state.SkipWithError("records are missing");
}
BENCHMARK(ReadListFile)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Talvero::Commons
