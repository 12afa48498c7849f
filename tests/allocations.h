#pragma once
#include <cstdint>

int64_t Allocations(); // number of memory allocations since the start of the program
