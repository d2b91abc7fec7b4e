#include "data/festival_board/zillionaire_data_center.h"
#include "data/role/functions.h"
#include "enums/functions.h"
#include "support/events_test.h"

namespace game {
namespace {

using FestivalBoardTest = EventsTest;

TEST_F(FestivalBoardTest, AThrowIsHeldForTheBoardAndLeavesTheCountDownAlone) {
  using Board = ZillionaireDataCenter;
  using enum ZillionaireMessageType;
  // What a field of the board does to the player.
  constexpr int32_t kNothing = 0, kDoublesNextThrow = 1, kLowersALevel = 5;
  const ZillionaireState& board = Board::State();
  // After a throw, `value` tells how many dice of its kind are left; after one with a chosen number,
  // `extendValue` tells the same of the normal dice.
  const auto operate = [&](ZillionaireMessageType type, int32_t value, int32_t event,
                           std::vector<int32_t> path) {
    Receive<GC_ChessPlay_Operate_Msg>([&](auto& answer) {
      answer.type = static_cast<int32_t>(type);
      answer.value = value;
      answer.extendValue = 9;
      answer.eventId = event;
      for (const int32_t id : path) Append(answer.CrossChessGrildList).grildId = id;
    });
  };
  Receive<GC_ChessPlay_Msg>([](auto& answer) {
    answer.endTime = Deadline::In(60'000);
    answer.eventId = 6;  // a return to the start
    answer.allocateGriddleCount = 2;
  });
  EXPECT_EQ(board.CacheEventID, 0) << "a return to the start has acted already";
  EXPECT_EQ(TakeDot("Zillionaire"), 0);

  Pass(10'000);
  operate(ThrowAnyDice, 1, kDoublesNextThrow, {2, 3});
  EXPECT_EQ(board.ZillionaireCountdown.Left(), 50'000);
  EXPECT_EQ(board.AnyDiceNum, 2);
  operate(ThrowDiceNum, 6, kNothing, {});  // what the dice shows; the throw stays what it was
  Board::CommitThrow();
  EXPECT_EQ(std::tuple(board.AnyDiceNum, board.NormalDiceNum, board.CacheEventID),
            std::tuple(1, 0, kDoublesNextThrow));
  operate(ThrowNormalDice, 4, kLowersALevel, {});
  EXPECT_EQ(std::pair(board.CacheEventID, board.CurrentEventID), std::pair(kDoublesNextThrow, kLowersALevel));
  Board::CommitThrow();
  EXPECT_EQ(std::tuple(board.NormalDiceNum, board.CacheEventID), std::tuple(4, kNothing));
  operate(BuyNormalDice, 5, kNothing, {});  // bought 5, and now has 9
  EXPECT_EQ(std::tuple(board.NormalDiceNum, board.AlreadyBuyDiceNum, TakeDot("Zillionaire")),
            std::tuple(9, 5, 1));

  EXPECT_TRUE(MUtils::HasData(EmFunctionID::Zillionaire));
  Pass(51'000);
  EXPECT_FALSE(MUtils::HasData(EmFunctionID::Zillionaire));
}

TEST_F(FestivalBoardTest, AGridsLevelStopsAtItsLastRow) {
  using Board = ZillionaireDataCenter;
  // The last row of reward 7 is that of level 3, though level 4 stands before it. Grid 1 has no levels.
  LoadTables({{"ChessLatticeTemplateVO", "id,latticeType,rewardId\n1,0,0\n2,1,7\n3,2,7\n"},
              {"ChessRewardTemplateVO", "ID,rewardId,level,item\n1,7,1,10\n2,7,4,40\n3,7,3,30\n"},
              {"ChessFractionTemplateVO", "ID,rewardId,level,integral\n1,7,1,5\n"}});
  Receive<GC_ChessPlay_Msg>([](auto& answer) {
    for (const int32_t id : {9, 3, 2, 1}) {
      ChessGrild& grid = Append(answer.ChessGrildList);
      grid.grildId = id;
      grid.level = 1;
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
