// 2,000 particles alive at the same time: moving them, and adding them to a frame.
#include "engine/drawing/particles.h"

#include <benchmark/benchmark.h>

#include "engine/drawing/draw-list.h"
#include "engine/time.h"

using namespace Engine;

static ParticleSystem& Snow() {
  ParticleSystem& snow = CreateObject("Snow").Add<ParticleSystem>();
  snow.loops = true;
  snow.burst = 0;
  snow.most = 2000;
  snow.rate = 4000;
  snow.colors = {{{0, {1, 1, 1}}, {1, {0.5f, 0.5f, 1}}}, {{0.8f, 1}, {1, 0}}};
  snow.Play();
  Time::BeginFrame(1 / 60.0);
  while (snow.Count() < snow.most) snow.LateUpdate();
  return snow;
}

static void MoveParticles(benchmark::State& state) {
  ParticleSystem& snow = Snow();
  for (auto _ : state) snow.LateUpdate();
  state.counters["alive"] = snow.Count();
  Scenes::Close();
}
BENCHMARK(MoveParticles)->Unit(benchmark::kMicrosecond);

static void DrawParticles(benchmark::State& state) {
  ParticleSystem& snow = Snow();
  DrawList list;
  for (auto _ : state) {
    list.Clear({-10, -10}, 0.01f);
    snow.Draw(list);
  }
  Scenes::Close();
}
BENCHMARK(DrawParticles)->Unit(benchmark::kMicrosecond);
