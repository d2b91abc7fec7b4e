/*
 * Holds the rules of the festival board apart from its display: the way a throw takes, where a
 * cell lies, what a draw of destiny means and what cells and points give. The functions keep no
 * state of their own; they work from the server's message, the store's data and the table rows
 * passed in or looked up. The panel asks for the way first and then, cell by cell, for position
 * and gain. Cells are numbered from 1.
 */
#include "features/festival_board/board.h"

#include <algorithm>

#include "data/items/item_info.h"
#include "engine/base/log.h"
#include "features/happy_go/public/ring.h"
#include "shell/texts.h"
#include "tables/by_column.h"
#include "tables/rows/festival_board.h"

namespace game::festival_board {
namespace {

using enum ZillionaireDestinyResult;

constexpr Destiny kDestinies[] = {{NextDiceDouble, "chessPlay12", false},
                                  {NextDiceAddTwo, "chessPlay13", false},
                                  {NextDiceBack, "chessPlay14", true},
                                  {RandomGirdLevelAddOne, "chessPlay15", false},
                                  {RandomGridLevelMinusOne, "chessPlay16", true},
                                  {ReturnStartPoint, "chessPlay17", true},
                                  {NextIntegralDouble, "chessPlay18", false}};

// The held event matters only if it is NextIntegralDouble. The factor comes from the table row,
// and a missing row leaves the points as they are.
int32_t PointsFactor(int32_t heldEvent) {
  if (ZillionaireDestinyResult{heldEvent} != NextIntegralDouble) return 1;
  const auto row = FirstBy<&ChessLatticeBuffTemplateVO::effectType>(heldEvent);
  return row ? row->effect : 1;
}

}  // namespace

// Row 1 has to exist, as the result is dereferenced unchecked.
const ChessConsTemplateVO& Rules() { return *ChessConsTemplateVODataCenter::GetTemplateVO(1, true); }

void AskForBoard() { ChessplayCGMessage::CG_ChessPlay(true); }

std::vector<int32_t> WayBack(int32_t from, int32_t to, int32_t cells) {
  int32_t steps = from - to;
  // Going back past cell 1 wraps round. From 3 to 28 on 30 cells, -25 becomes 5 steps: 2, 1, 30,
  // 29, 28. If the count is still negative, a warning is logged and the way is empty.
  if (steps < 1) steps += cells;
  if (steps < 0) LogWarning("no way back from cell ", from, " to ", to);
  std::vector<int32_t> way;
  for (int32_t step = 1; step <= steps; ++step)
    way.push_back(from - step < 1 ? from - step + cells : from - step);
  return way;
}

std::vector<int32_t> WayOf(const GC_ChessPlay_Operate_Msg& thrown, int32_t from, int32_t cells) {
  // A forward throw brings its cells from the server. Without that list the piece goes back, and
  // the way is worked out from the target cell.
  if (!LeadsForward(thrown)) return WayBack(from, thrown.nowGrild, cells);
  std::vector<int32_t> way;
  for (const auto& cell : *thrown.CrossChessGrildList) way.push_back(cell->grildId);
  return way;
}

Vec3 PositionOf(int32_t cell, float pitch) {
  constexpr int32_t kColumns = 7, kRows = 5;
  // Cells count from 1, places on the ring from 0.
  return happy_go::RingPosition(cell - 1, kColumns, kRows, pitch);
}

const Destiny* DestinyOf(int32_t event) {
  const auto destiny = std::ranges::find(kDestinies, ZillionaireDestinyResult{event}, &Destiny::result);
  // The pointer leads into the constant table, so the caller may keep it and does not own it.
  return destiny == std::end(kDestinies) ? nullptr : &*destiny;
}

std::vector<RewardLine> PointRewards(const ZillionaireState& board) {
  std::vector<RewardLine> lines;
  for (const auto& step : board.ZillionaireIntegralList) {
    // Steps without a reward get no line.
    if (step->rewardData->empty()) continue;
    lines.push_back({.title = TextOf("Board_ForPoints", step->targetCode),
                     .rewards = step->rewardData,
                     .state = RewardLine::StateOf(false, board.CurrentIntegral >= step->targetCode),
                     .have = board.CurrentIntegral,
                     .need = step->targetCode,
                     .entry = step});
  }
  std::ranges::stable_sort(lines, {}, &RewardLine::need);
  return lines;
}

std::optional<Gain> GainOf(const ZillionaireGridData& cell, bool stays, int32_t heldEvent) {
  const ChessConsTemplateVO& rules = Rules();
  // For these cells, the row tells the number of dice in place of a reward.
  const auto dice = [&](int32_t image, std::string_view word) {
    return Gain{image, TextOf(word), cell.gridTemplate->rewardId};
  };
  // Points come first because a passing piece earns them too; whatever follows needs the piece to
  // stay. With a factor of 2, a cell of 50 gives 100. The product is formed in 64 bits.
  if (cell.gridType == ZillionaireGridType::IntegralGrid)
    return Gain{rules.integralPiece, TextOf(rules.integralWord),
                int64_t{PointsFactor(heldEvent)} * cell.IntegralNum};
  if (!stays) return std::nullopt;
  switch (cell.gridType) {
    case ZillionaireGridType::StartingPointGrid: return dice(rules.dicePiece1, rules.diceWord1);
    case ZillionaireGridType::AnyDiceGrid: return dice(rules.dicePiece2, rules.diceWord2);
    case ZillionaireGridType::NormalAwardGrid: {
      const auto& reward = cell.normalGirdAwardTemplate;
      if (!reward) return std::nullopt;
      const auto look = GetCommonItemInfo(reward->itemType, reward->itemId);
      return Gain{look.iconID, look.myName, reward->item};
    }
    default: return std::nullopt;
  }
}

}  // namespace game::festival_board
