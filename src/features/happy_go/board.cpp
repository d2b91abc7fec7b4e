/*
 * Works out places, ways and rewards on the board from its arguments and the table, keeping no
 * state.
 */
#include "features/happy_go/board.h"

#include "features/happy_go/public/ring.h"
#include "tables/rows/happy_go.h"

namespace game::happy_go {

Place PlaceOf(const HappyGoTemplateVO& row) {
  // A level beyond the last round means that the board is finished.
  if (row.level > kRounds) return {kRounds, 1, true};
  return {row.level, row.number, false};
}

// From cell 15 of round 1, three steps give cell 16, then cells 1 and 2 of round 2.
std::vector<Place> Walk(Place from, int32_t steps) {
  std::vector<Place> way;
  for (; steps > 0 && !from.done; --steps) {
    if (from.cell < kCells) {
      ++from.cell;
    } else if (from.round < kRounds) {
      from = {from.round + 1, 1, false};
    } else {
      from = {kRounds, 1, true};
    }
    way.push_back(from);
  }
  return way;
}

Vec3 PositionOf(int32_t cell, float pitch) {
  constexpr int32_t kColumns = 6, kRows = 4;
  return RingPosition(cell - 1, kColumns, kRows, pitch);
}

Amount CollectedReward(int32_t code, int32_t unit) {
  const auto row = HappyGoTemplateVODataCenter::GetTemplateVO(code % unit, true);
  if (!row) return {};
  // With a unit of 100, code 105 gives row 5 twice and code 5 gives it once.
  return {row->itemType, row->itemId, int64_t{row->itemNum} * (code >= unit ? 2 : 1)};
}

}  // namespace game::happy_go
