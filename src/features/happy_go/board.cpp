#include "features/happy_go/board.h"

#include "tables/rows/events.h"

namespace game::happy_go {

Place PlaceOf(const HappyGoTemplateVO& row) {
  if (row.level > kRounds) return {kRounds, 1, true};
  return {row.level, row.number, false};
}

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
  int32_t column = 0, row = 0, place = cell - 1;
  if (place < kColumns) {
    column = place;
  } else if (place < kColumns + kRows - 2) {
    column = kColumns - 1, row = place - kColumns + 1;
  } else if (place < 2 * kColumns + kRows - 2) {
    column = 2 * kColumns + kRows - 3 - place, row = kRows - 1;
  } else {
    row = kCells - place;
  }
  return {(static_cast<float>(column) - 2.5f) * pitch, (1.5f - static_cast<float>(row)) * pitch, 0};
}

Amount CollectedReward(int32_t code, int32_t unit) {
  const auto row = HappyGoTemplateVODataCenter::GetTemplateVO(code % unit, true);
  if (!row) return {};
  return {row->itemType, row->itemId, int64_t{row->itemNum} * (code >= unit ? 2 : 1)};
}

}  // namespace game::happy_go
