#pragma once

#include <cstdint>

// How often this program has allocated memory so far.
int64_t Allocations();
