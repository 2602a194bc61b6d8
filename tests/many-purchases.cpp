// Buys and buys while everything goes wrong, and tells whether anything was lost or given twice:
//
//   tools/build release many-purchases && build/release/many-purchases 5000
#include <fmt/core.h>
#include <unistd.h>

#include "tests/purchase-storm.h"

int main(int count, char** arguments) {
  using namespace Talvero::Metagame;
  const Engine::Files::Path folder =
      fmt::format("/dev/shm/drenwick-purchases-{}", getpid());  // it doesn't make us wait
  const StormReport report = PlayPurchaseStorm(folder, count > 1 ? std::atoi(arguments[1]) : 5000, 1);
  for (const std::string& fault : report.faults) fmt::print("{}\n", fault);
  fmt::print("{} purchases, {} sudden ends, {} faults\n", report.purchases, report.kills, report.faults.size());
  if (report.faults.empty()) std::filesystem::remove_all(folder);
  return report.faults.empty() ? 0 : 1;
}
