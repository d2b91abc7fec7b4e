#pragma once

#include <algorithm>
#include <cstdlib>

// How often a long loop runs: all of it with `./test --long`, a twentieth otherwise.
inline int Runs(int full) { return std::getenv("TEST_LONG") ? full : std::max(1, full / 20); }
