#pragma once

#include <benchmark/benchmark.h>

#include <string>

namespace game {

// Two benchmarks that belong together. The program ends with a line that tells how many times the baseline's
// time the measured code took, and how many it may take.
struct Ratio {
  Ratio(std::string name, void (*measured)(benchmark::State&), void (*baseline)(benchmark::State&),
        double most);
};

}  // namespace game
