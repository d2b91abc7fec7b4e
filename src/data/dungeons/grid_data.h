#pragma once

#include <cstdint>
#include <string>

#include "protocol/elite_transcript.h"

// The cells of the maps that are crossed step by step: the grid dungeon and the treasure search.
namespace game {

struct GridIndexVector2 {
  bool operator==(const GridIndexVector2&) const = default;
  int32_t x = 0, y = 0;  // column, row; the treasure search has them the other way round
};

// One cell of a layer.
struct GridData : Record {
  static constexpr int32_t kFight = 1, kCollection = 8;  // of gridType
  static constexpr int32_t kDone = 1;                    // of status

  // From the event's row.
  int32_t gridId = 0, gridType = 0;
  std::string parameter1, parameter2;
  int32_t parameter3 = 0;
  int32_t disappear = 0, visual = 0;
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
