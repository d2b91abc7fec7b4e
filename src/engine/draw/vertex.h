#pragma once

#include <vector>

#include "engine/base/math.h"
#include "engine/draw/rgba.h"

namespace game {

// A corner of something drawn.
struct Vertex {
  Vec3 position;
  Vec2 uv;
  Rgba color = {};       // not multiplied by its alpha
  uint8_t grey = 0;      // 255: drawn without colour
  uint8_t on_pixel = 0;  // 255: moved to the nearest whole pixel, which keeps text sharp
  uint8_t unused[2] = {};
};

// Four corners a quad: lower left, upper left, upper right, lower right.
using Quads = std::vector<Vertex>;

}  // namespace game
