#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <numeric>

namespace game::plane_war {

inline constexpr int32_t kAllPoints = 1'000'000;  // more than anybody has: as many as there is room for

// Points that the player has thought of but not spent yet.
struct TalentPlan {
  int32_t free = 0;
  std::array<int32_t, 3> most = {}, spent = {}, planned = {};

  int32_t Planned() const { return std::accumulate(planned.begin(), planned.end(), 0); }
  int32_t Spent() const { return std::accumulate(spent.begin(), spent.end(), 0); }
  int32_t Room(size_t talent) const {
    return std::max(std::min(free - Planned(), most[talent] - spent[talent] - planned[talent]), 0);
  }
  void Change(size_t talent, int32_t points) {
    planned[talent] += std::clamp(points, -planned[talent], Room(talent));
  }
};

}  // namespace game::plane_war
