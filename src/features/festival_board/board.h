#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "data/festival_board/zillionaire_data_center.h"
#include "data/mirror.h"
#include "engine/base/math.h"
#include "widgets/items/reward_list.h"

namespace game {
struct ChessConsTemplateVO;
}

// An event: the player throws dice and walks his piece round a board, whose cells give points, dice and
// rewards, or a draw of destiny. Messages call it chess play, and the store that keeps it the zillionaire.
namespace game::festival_board {

// The event's constants.
const ChessConsTemplateVO& Rules();

void AskForBoard();

// Every cell on the way back from one cell to another. From a cell to itself it is a whole lap.
std::vector<int32_t> WayBack(int32_t from, int32_t to, int32_t cells);
inline bool LeadsForward(const GC_ChessPlay_Operate_Msg& thrown) {
  return !ItemsOf(thrown.CrossChessGrildList).empty();
}
// Every cell that the piece comes to with this throw.
std::vector<int32_t> WayOf(const GC_ChessPlay_Operate_Msg& thrown, int32_t from, int32_t cells);

Vec3 PositionOf(int32_t cell, float pitch);  // from the board's middle

// What a draw of destiny does. Null for none.
struct Destiny {
  ZillionaireDestinyResult result;
  std::string_view text;
  bool harmful;
};
const Destiny* DestinyOf(int32_t event);

// What points earn by themselves, the lowest first.
std::vector<RewardLine> PointRewards(const ZillionaireState& board);

// What a cell gives to a piece that passes, or stays.
struct Gain {
  int32_t image = 0;
  std::string name;
  int64_t count = 0;
};
std::optional<Gain> GainOf(const ZillionaireGridData& cell, bool stays, int32_t heldEvent);

}  // namespace game::festival_board
