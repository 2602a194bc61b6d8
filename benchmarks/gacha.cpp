#include <benchmark/benchmark.h>

#include "game-commons/Runtime/Characters/hero-gacha.h"
#include "tests/collection.h"

namespace Talvero::Ottrel::Commons {
namespace {

// A million pulls must follow the weights and take less than a second, so that packs can be tuned by trying them.
void HeroPulls(benchmark::State& state) {
  const Collection player;
  const auto gacha = player.menu->Get<HeroGachaController>();
  for (auto _ : state) benchmark::DoNotOptimize(gacha->Pull());
  state.SetItemsProcessed(state.iterations());
}
BENCHMARK(HeroPulls)->Iterations(1'000'000)->Unit(benchmark::kNanosecond);

}  // namespace
}  // namespace Talvero::Ottrel::Commons
