#pragma once

#include <cstdint>
#include <string>

#include "protocol/elite_transcript.h"

// The cells of the maps that are crossed step by step: the labyrinth and the treasure map.
namespace game {

struct GridIndexVector2 {
  bool operator==(const GridIndexVector2&) const = default;
  int32_t x = 0, y = 0;  // column, row; the treasure search has them the other way round
};

// The one or two cells of the next line of a honeycomb that touch this one. The lines differ in length.
inline std::vector<GridIndexVector2> CellsAhead(GridIndexVector2 cell, int64_t length, int64_t next_length) {
  std::vector<GridIndexVector2> cells;
  for (const int32_t y : {cell.y, next_length < length ? cell.y - 1 : cell.y + 1}) {
    if (y >= 0 && y < next_length) cells.push_back({cell.x + 1, y});
  }
  return cells;
}

// One cell of a layer.
struct GridData : Record {
  static constexpr int32_t kFight = 1, kCollection = 8;  // of gridType
  static constexpr int32_t kDone = 1;                    // of status

  // From the event's row.
  int32_t gridId = 0, gridType = 0;
  std::string parameter1, parameter2;
  int32_t parameter3 = 0;
  int32_t disappear = 0;  // 1: still shown once it is done
  int32_t visual = 0;     // 1: shown before it is reached
  std::string gridNameKey, tipKey;

  int32_t iconName = 0;
  int32_t status = 0;
  GridIndexVector2 pos;
  int32_t layer = 0;
  bool isCover = false;  // only in the treasure search

  // From the cell's last finish answer.
  int32_t progress = 0;
  Shared<List<Shared<RewardData>>> rewardDataList;
  Shared<LampSelectBean> selectInfo;
  Shared<List<Shared<LampCountBean>>> countInfo;
  Shared<LampBattleBean> battleBean;
};

}  // namespace game
