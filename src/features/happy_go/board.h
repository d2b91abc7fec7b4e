#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/math.h"
#include "shell/amount.h"

namespace game {
struct HappyGoTemplateVO;
}

// The board: a loop of cells that is walked in three rounds, each with cells of its own.
namespace game::happy_go {

constexpr int32_t kCells = 16, kRounds = 3;

enum class Road { Start = 1, Again, Duel, Double, Item };  // a cell's roadType

struct Place {
  int32_t round = 1, cell = 1;
  bool done = false;  // all rounds are walked
  bool operator==(const Place&) const = default;
};
Place PlaceOf(const HappyGoTemplateVO& row);

// Every place on the way. It ends at the start of the last round, whatever was thrown.
std::vector<Place> Walk(Place from, int32_t steps);

// From the board's middle, clockwise from the upper left corner, cells being this far apart.
Vec3 PositionOf(int32_t cell, float pitch);

// What was collected: a row's reward, twice if a whole `unit` was added to the row's id.
Amount CollectedReward(int32_t code, int32_t unit);

}  // namespace game::happy_go
