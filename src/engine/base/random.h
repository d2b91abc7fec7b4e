#pragma once

#include <cstdint>

#include "engine/base/math.h"

namespace game {

// One seedable source of chance; the same seed gives the same run on every machine.
class Random {
 public:
  explicit Random(uint64_t seed = 1) : state_(seed) {}
  void Seed(uint64_t seed) { state_ = seed; }

  // In [least, end); `least` where the range is empty.
  int32_t Int(int32_t least, int32_t end) {
    if (end <= least) return least;
    const auto range = static_cast<uint64_t>(static_cast<int64_t>(end) - least);
    return static_cast<int32_t>(least + static_cast<int64_t>(Next() % range));
  }
  // In [0, 1], both ends included.
  float Ratio() { return static_cast<float>(Next() >> 40) / static_cast<float>((1 << 24) - 1); }
  float Float(float least, float most) { return least + (most - least) * Ratio(); }
  Vec2 InCircle() {
    const float angle = Float(0, 2 * kPi), radius = std::sqrt(Ratio());
    return {std::cos(angle) * radius, std::sin(angle) * radius};
  }

 private:
  // Counts in odd steps and stirs the count (SplitMix64). The standard's engines would cost every file that
  // knows the world a sixth of its time to compile.
  uint64_t Next() {
    uint64_t bits = state_ += 0x9E3779B97F4A7C15;
    bits = (bits ^ bits >> 30) * 0xBF58476D1CE4E5B9;
    bits = (bits ^ bits >> 27) * 0x94D049BB133111EB;
    return bits ^ bits >> 31;
  }

  uint64_t state_;
};

}  // namespace game
