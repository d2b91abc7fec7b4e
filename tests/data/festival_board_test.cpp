#include "data/festival_board/zillionaire_data_center.h"
#include "data/items/item_helpers.h"
#include "support/events_test.h"

namespace game {
namespace {

using FestivalBoardTest = EventsTest;

TEST_F(FestivalBoardTest, AThrowIsHeldForTheBoardAndLeavesTheCountDownAlone) {
  using Board = ZillionaireDataCenter;
  const ZillionaireState& board = Board::State();
  const auto operate = [&](int32_t type, int32_t value, int32_t event, std::vector<int32_t> path) {
    Receive<GC_ChessPlay_Operate_Msg>([&](auto& answer) {
      std::tie(answer.type, answer.value, answer.extendValue, answer.eventId) =
          std::tuple(type, value, 9, event);
      for (const int32_t id : path) Append(answer.CrossChessGrildList).grildId = id;
    });
  };
  Receive<GC_ChessPlay_Msg>([](auto& answer) {
    std::tie(answer.endTime, answer.eventId, answer.allocateGriddleCount) =
        std::tuple(Deadline::In(60'000), 6, 2);
  });
  EXPECT_EQ(board.CacheEventID, 0) << "a return to the start has acted already";
  EXPECT_EQ(TakeDot("Zillionaire"), 0);

  Pass(10'000);
  operate(2, 1, 1, {2, 3});
  EXPECT_EQ(board.ZillionaireCountdown.Left(), 50'000);
  EXPECT_EQ(std::tuple(board.AnyDiceNum, board.CacheAnyDiceNum, board.CacheNormalDiceNum),
            std::tuple(2, 1, 9));
  EXPECT_EQ(Board::GetMoveDestinationGrid()->grildId, 3);
  operate(7, 6, 0, {});  // a notice leaves the throw what it was
  Board::CommitThrow();
  EXPECT_EQ(std::tuple(board.AnyDiceNum, board.NormalDiceNum, board.CacheEventID), std::tuple(1, 0, 1));
  operate(1, 4, 5, {});
  EXPECT_EQ(std::tuple(board.CacheEventID, board.CurrentEventID, board.CacheNormalDiceNum),
            std::tuple(1, 5, 4));
  EXPECT_FALSE(board.IsForward || Board::GetMoveDestinationGrid());
  Board::CommitThrow();
  EXPECT_EQ(std::tuple(board.NormalDiceNum, board.CacheEventID), std::tuple(4, 0));
  operate(3, 5, 0, {});
  EXPECT_EQ(std::tuple(board.NormalDiceNum, board.AlreadyBuyDiceNum, TakeDot("Zillionaire")),
            std::tuple(9, 5, 1));

  EXPECT_TRUE(MUtils::HasData(223, 0));
  Pass(51'000);
  EXPECT_FALSE(MUtils::HasData(223, 0));
}

TEST_F(FestivalBoardTest, AGridsLevelStopsAtItsLastRow) {
  using Board = ZillionaireDataCenter;
  LoadTables({{"ChessLatticeTemplateVO", "id,latticeType,rewardId\n1,0,0\n2,1,7\n3,2,7\n"},
              {"ChessRewardTemplateVO", "ID,rewardId,level,item\n1,7,1,10\n2,7,4,40\n3,7,3,30\n"},
              {"ChessFractionTemplateVO", "ID,rewardId,level,integral\n1,7,1,5\n"}});
  Receive<GC_ChessPlay_Msg>([](auto& answer) {
    for (const int32_t id : {9, 3, 2, 1}) {
      ChessGrild& grid = Append(answer.ChessGrildList);
      std::tie(grid.grildId, grid.level) = std::pair(id, 1);
    }
  });
  EXPECT_EQ(Board::GetGridDataByID(9)->gridType, ZillionaireGridType::None);
  EXPECT_EQ(Board::GetGridDataByID(3)->IntegralNum, 5);
  for (const auto& [asked, level, items] : {std::tuple(2, 2, 10), {9, 3, 30}}) {
    for (const auto& grid : Board::State().AllGridData) grid->SetLevel(asked);
    EXPECT_EQ(std::pair(Board::State().AllGridList[1]->level, Board::GetGridDataByID(2)->ItemNum),
              std::pair(level, items));
  }
  EXPECT_EQ(Board::State().AllGridList.front()->level, 1);
}

}  // namespace
}  // namespace game
