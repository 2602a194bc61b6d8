// What the common services cost.
#include <benchmark/benchmark.h>

#include "commons/Runtime/Utilities/Numerics/random.h"

namespace Talvero::Commons {
namespace {

void SeededDraw(benchmark::State& state) {
  const auto random = Utilities::RandomFactory().Create(1);
  for (auto _ : state) benchmark::DoNotOptimize(random->Next(0, 100));
}
BENCHMARK(SeededDraw);

}  // namespace
}  // namespace Talvero::Commons
