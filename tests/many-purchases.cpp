// Buys and buys while everything goes wrong, and tells whether anything was lost or given twice.
#include <fmt/core.h>
#include <unistd.h>

#include "tests/command-line.h"
#include "tests/purchase-storm.h"

int main(int count, char** given) {
  const auto arguments = Talvero::ReadArguments(count, given, "([0-9]{1,7})?", "many-purchases [PURCHASES]\n");
  using namespace Talvero::Metagame;
  const Engine::Files::Path folder =
      fmt::format("/dev/shm/drenwick-purchases-{}", getpid());  // it doesn't make us wait
  const StormReport report = PlayPurchaseStorm(folder, arguments.empty() ? 5000 : std::stoi(arguments[0]), 1);
  for (const std::string& fault : report.faults) fmt::print("{}\n", fault);
  fmt::print("{} purchases, {} sudden ends, {} faults\n", report.purchases, report.kills, report.faults.size());
  if (report.faults.empty()) std::filesystem::remove_all(folder);
  return report.faults.empty() ? 0 : 1;
}
