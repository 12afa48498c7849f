#pragma once
#include <cstdint>

int64_t Allocations(); // how often the benchmarks' program took memory so far
