#pragma once

#include <span>
#include <vector>

#include "engine/base/math.h"

namespace game {

// `count` points, evenly spread over the smooth road from mark `to - 1` to mark `to`, `clear` away from both.
std::vector<Vec3> RoadPoints(std::span<const Vec3> marks, size_t to, int count, float clear);

}  // namespace game
