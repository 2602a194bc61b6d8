#include <benchmark/benchmark.h>

#include "commons/Runtime/Json/json-bindings.h"
#include "commons/Runtime/Utilities/utility-bindings.h"
#include "game-commons/Runtime/Stats/stat-bindings.h"
#include "game-commons/Runtime/Stats/stat-provider.h"

namespace Talvero::Ottrel::Commons::inline Stats {
namespace {

// A throw asks for a hero's stats, and every broken block for the attack power: that must cost next to nothing.
void KnownStat(benchmark::State& state) {
  const auto root = Scope::Build(nullptr, [](Builder& builder) {
    Talvero::Commons::Persistence::JsonBindings::Configure(builder);
    Talvero::Commons::Utilities::UtilityBindings::Configure(builder);
    RootStatBindings::Configure(builder);
  });
  const auto stats = Scope::Build(root, ScopedStatBindings::Configure)->Get<IStatProvider>();
  for (auto _ : state) {
    benchmark::DoNotOptimize(stats->Get<int>(StatIds::ATTACK_POWER));
    benchmark::DoNotOptimize(stats->Get<float>(StatIds::CHARACTER_MASS, "hotcrossbun"));
  }
  state.SetItemsProcessed(state.iterations() * 2);
  root->Dispose();
}
BENCHMARK(KnownStat);

}  // namespace
}  // namespace Talvero::Ottrel::Commons::inline Stats
