// What it costs to run a room whose systems do nothing, and what they share.
#include "benchmarks/allocations.h"
#include "commons/Runtime/Engine/message-bus.h"
#include "commons/Runtime/Gameplay/gameplay-systems.h"
#include "commons/Runtime/Utilities/Contexts/contexts.h"
#include "engine/math.h"

namespace Talvero::Commons {
namespace {

class IdleSystem final : public GameplaySystemBase {};

void AFrameOf100IdleSystems(benchmark::State& state) {
  const auto scope = Scope::Build(nullptr, [](Builder& builder) {
    for (int i = 0; i < 100; ++i) BindGameplaySystem<IdleSystem>(builder);
    CommonGameplayBindings::Configure(builder);
  });
  GameplaySystemsManager& manager = *scope->Get<GameplaySystemsManager>();
  scope->Get<GameplayStateHandler>()->SetState(GameplayState::Active);
  const size_t before = Allocations();
  for (auto _ : state) {
    manager.FixedTick();
    manager.Tick();
    manager.LateTick();
  }
  ReportAllocations(state, before);
}
BENCHMARK(AFrameOf100IdleSystems);

struct Hit {
  Vec2 place{0};
  float damage = 0;
};

void CreateWalkAndRemove1000Contexts(benchmark::State& state) {
  ReferenceContextCollectionBase<Hit> hits(1000);
  const size_t before = Allocations();
  for (auto _ : state) {
    for (int i = 0; i < 1000; ++i) hits.Create({.damage = 1});
    float sum = 0;
    for (const Hit& hit : hits.Values()) {
      sum += hit.damage;
      hits.SafeRemove(hit);
    }
    benchmark::DoNotOptimize(sum);
  }
  ReportAllocations(state, before);
}
BENCHMARK(CreateWalkAndRemove1000Contexts)->Unit(benchmark::kMicrosecond);

void Send10000MessagesToThreeListeners(benchmark::State& state) {
  IdleSystem listeners[3];
  float sum = 0;
  for (const IdleSystem& listener : listeners)
    MessageBus<Hit>::RegisterListener(listener, [&](const Hit& hit) { sum += hit.damage; });
  const size_t before = Allocations();
  for (auto _ : state)
    for (int i = 0; i < 10000; ++i) MessageBus<Hit>::SendMessage({.damage = 1});
  benchmark::DoNotOptimize(sum);
  ReportAllocations(state, before);
}
BENCHMARK(Send10000MessagesToThreeListeners)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Talvero::Commons
