// Measures everything, or what --benchmark_filter names. Build it with the preset "release".
#include <benchmark/benchmark.h>

#include "engine/application.h"

int main(int argumentCount, char** arguments) {
  benchmark::Initialize(&argumentCount, arguments);
  if (benchmark::ReportUnrecognizedArguments(argumentCount, arguments)) return 2;
  Engine::Application::StartHeadless();
  benchmark::RunSpecifiedBenchmarks();
  Engine::Application::Close();
}
