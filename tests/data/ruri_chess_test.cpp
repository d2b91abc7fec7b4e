/*
 * Checks which points of a ringed board touch each other and how server answers open them. The
 * fixture delivers messages through Receive and the tests read the static Board, so each answer
 * builds on the state left by those before it.
 */
#include <gmock/gmock.h>

#include "data/ruri_chess/ruri_chess_data_center.h"
#include "support/stores.h"

namespace game {
namespace {

struct RuriChessTest : testing::Test, Stores {
  using Board = RuriChessDataCenter;

  static Shared<ElitenewInfoBean> Point(int32_t id, int32_t open) {
    auto point = MakeShared<ElitenewInfoBean>();
    point->posId = id;
    point->isOpen = open;
    return point;
  }
  void Explore(int32_t id) {
    Receive<GC_Elitenew_explore_Msg>([=](auto& answer) {
      answer.tili = id;
      answer.elitenewInfoBean = Point(id, 1);
    });
  }
};

TEST_F(RuriChessTest, InnerRingsAreClosedAndTheOuterOneLeadsInwards) {
  // Point 0 is the middle. Of the others, the tens are the ring, counted from there, and the units the place.
  const std::pair<int32_t, Board::Points> cases[] = {
      {0, {10, 11, 12, 13, 14, 15}}, {10, {20, 0, 15, 11}}, {25, {35, 15, 24, 20}}, {44, {34}}};
  for (const auto& [point, neighbours] : cases)
    EXPECT_EQ(Board::GetCanMoveIndexs(point), neighbours) << point;
}

TEST_F(RuriChessTest, ExploringOpensAListedPointAndLightsItsLines) {
  // Before the list has come, an explore answer has nothing to update and the data stays null.
  Explore(20);
  EXPECT_FALSE(Board::ElitenewData());
  Receive<GC_Elitenew_Info_Msg>([](auto& answer) {
    answer.elitenewInfoBean = ListOf({Point(20, 0), Point(21, 0)});
  });
  Explore(33);
  Explore(20);
  EXPECT_EQ(Board::ElitenewData()->tili, 20);
  EXPECT_FALSE(Board::IsPointOpen(33));
  // One open end is enough to light a line: 20 lies to the right of 25 and inside 30. Neither 21
  // nor its right neighbour 22 is open, so that line stays dark.
  EXPECT_TRUE(Board::CanMoveToRight(25));
  EXPECT_TRUE(Board::CanMoveToInside(30));
  EXPECT_FALSE(Board::CanMoveToRight(21));
  LogOut();
  EXPECT_FALSE(Board::IsPointOpen(20));
}

}  // namespace
}  // namespace game
