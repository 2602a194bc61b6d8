// How often memory was taken from the heap: a steady frame should never do it.
#pragma once

#include <benchmark/benchmark.h>

size_t Allocations();                                            // since the start
void ReportAllocations(benchmark::State& state, size_t before);  // an average over the iterations
