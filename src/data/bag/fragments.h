#pragma once

#include <cstdint>
#include <optional>

#include "engine/base/shared.h"

namespace game {

// How many fragments a stack holds, and how many make the whole thing.
struct FragmentCount {
  int64_t owned = 0, needed = 0;

  int64_t Wholes() const { return needed > 0 ? owned / needed : 0; }
  bool IsEnough() const { return Wholes() > 0; }
};

// Of heroes, artifacts and skins. None for other entries, or without their row.
std::optional<FragmentCount> FragmentsOf(const Record& entry);

}  // namespace game
