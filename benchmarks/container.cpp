#include "engine/container.h"

#include <benchmark/benchmark.h>

namespace Engine {
namespace {

struct IPart {
  virtual ~IPart() = default;
};
template <int N>
struct INumbered : virtual IPart {};

template <int N>
struct Part : virtual Service, INumbered<N> {
  Part(std::shared_ptr<INumbered<N - 1>>, std::shared_ptr<INumbered<N / 2>>, std::shared_ptr<INumbered<N / 3>>) {}
};
template <>
struct Part<0> : virtual Service, INumbered<0> {};

struct Whole : virtual Service {
  explicit Whole(std::vector<std::shared_ptr<IPart>>) {}
};

template <int... N>
void RegisterParts(Builder& builder, std::integer_sequence<int, N...>) {
  for (auto* type : {&ServiceTypeOf<Part<N>>()...}) builder.Register(*type);
}

// What entering a room costs: building its scope, making its 300 services and ending them.
void ResolveScope(benchmark::State& state) {
  for (auto _ : state) {
    auto scope = Scope::Build(nullptr, [](Builder& builder) {
      RegisterParts(builder, std::make_integer_sequence<int, 300>());
      builder.Register<Whole>();
    });
    benchmark::DoNotOptimize(scope->Get<Whole>());
    scope->Dispose();
    Flows::Sweep();
  }
}
BENCHMARK(ResolveScope)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Engine
