// Measures everything, or what --benchmark_filter names, with a data folder of its own. Build it with the preset
// "release".
#include <benchmark/benchmark.h>
#include <unistd.h>

#include "engine/application.h"
#include "engine/data/files.h"
#include "engine/log.h"

int main(int argumentCount, char** arguments) {
  benchmark::Initialize(&argumentCount, arguments);
  if (benchmark::ReportUnrecognizedArguments(argumentCount, arguments)) return 2;
  Engine::Application::StartHeadless();
  Engine::Files::SetData(std::filesystem::temp_directory_path() / fmt::format("drenwick-benchmarks-{}", getpid()));
  benchmark::RunSpecifiedBenchmarks();
  Engine::Application::Close();
  std::filesystem::remove_all(Engine::Files::Data());
}
