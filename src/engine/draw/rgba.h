#pragma once

#include <cstdint>

#include "engine/base/math.h"

namespace game {

// Four bytes of colour as graphics want them.
struct Rgba {
  uint8_t r = 255, g = 255, b = 255, a = 255;

  Rgba() = default;
  constexpr Rgba(uint8_t r, uint8_t g, uint8_t b, uint8_t a = 255) : r(r), g(g), b(b), a(a) {}
  Rgba(Color color);
  bool operator==(const Rgba&) const = default;
};

}  // namespace game
