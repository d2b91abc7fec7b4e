/*
 * Tests the board's arithmetic on its own and then the event's panels through taps and server
 * answers. Walk and PositionOf are called directly with rounds, cells and a pitch. The fixture
 * tests open the board, feed it details or refusals, and check which panel is open or where the
 * player stands. A refusal has to be prepared with WillAnswer before the tap that asks for it,
 * while Answer delivers a message at once.
 */
#include "data/happy_go/happy_go.h"
#include "features/happy_go/board.h"
#include "protocol/activity.h"
#include "support/game_test.h"

namespace game::happy_go {
namespace {

TEST(BoardTest, AWalkLeadsThroughTheRoundsAndEndsAtTheLastStart) {
  // Four steps from cell 15 of round 1 go to 16 and then to 1, 2 and 3 of round 2.
  EXPECT_EQ(Walk({1, 15}, 4).back(), (Place{2, 3}));
  EXPECT_EQ(Walk({1, 15}, 2), (std::vector<Place>{{1, 16}, {2, 1}}));
  const auto last = Walk({3, 14}, 5);
  // Five steps from cell 14 of the last round reach 15, 16 and the start, where the walk ends; the
  // remaining two are dropped. From that final place no further step is possible.
  EXPECT_EQ(last.size(), 3u);
  EXPECT_EQ(last.back(), (Place{3, 1, true}));
  EXPECT_TRUE(Walk(last.back(), 6).empty());
}

TEST(BoardTest, TheCellsMakeALoop) {
  for (int32_t cell = 1; cell <= kCells; ++cell) {
    // The modulo makes cell 1 the neighbour of the last cell, so the closing step of the loop is
    // checked as well.
    const Vec3 way = PositionOf(cell % kCells + 1, 1) - PositionOf(cell, 1);
    EXPECT_FLOAT_EQ(std::abs(way.x) + std::abs(way.y), 1) << cell;
  }
  constexpr float kPitch = 10;  // of six columns and four rows around the middle
  // With six columns the outer centres lie 2.5 pitches from the middle, hence -25; with four rows
  // they lie 1.5 pitches away, hence 15.
  EXPECT_FLOAT_EQ(PositionOf(1, kPitch).x, -25);
  EXPECT_FLOAT_EQ(PositionOf(1, kPitch).y, 15);
}

class HappyGoTest : public GameTest {
 protected:
  HappyGoTest() : GameTest("reveller") {}
};

TEST_F(HappyGoTest, AThrowWalksAndTheWayOnIsKept) {
  Open("City/OperationHappyGoPanel");
  Tap("OperationHappyGoPanel/play");
  Frames(90, 0.05);
  Settle();
  const int32_t reached = HappyGoDataCenter::GetHappyGoDetail()->gridId;
  EXPECT_GT(reached, 1);
  SignInAgain();
  Open("City/OperationHappyGoPanel");
  EXPECT_EQ(HappyGoDataCenter::GetHappyGoDetail()->gridId, reached);
}

TEST_F(HappyGoTest, ARefusedDuelCanBeLeftAndWaits) {
  Open("City/OperationHappyGoPanel");
  Answer("GC_Show_HappyGo_ActivityDetail", R"({"fingerGuessingId": 7, "gridId": 7, "allReward": []})");
  WillAnswer("GC_HappyGo_Finger_Guessing", R"({"feedback": -1001})");
  Tap("hands/stone");
  Settle();
  Tap("OperationHappyGoPanel_mora/leave");
  Settle();
  EXPECT_FALSE(IsOpen("City/OperationHappyGoPanel_mora"));
  Tap("OperationHappyGoPanel/play");
  EXPECT_TRUE(IsOpen("City/OperationHappyGoPanel_mora"));
}

TEST_F(HappyGoTest, ADuelSaysWhoHasWon) {
  // Only the first entry spells out its type; the braced ones after it are converted to that pair.
  for (const auto& [result, outcome] : {std::pair(1, "You win!"), {2, "A draw!"}, {0, "You lose!"}}) {
    Open("City/OperationHappyGoPanel_mora");
    Answer("GC_HappyGo_Finger_Guessing", Join(R"({"staus": )", result, "}"));
    Pass(1.5);
    EXPECT_THAT(Texts("outcome"), testing::ElementsAre(outcome));
    Close("City/OperationHappyGoPanel_mora");
  }
}

TEST_F(HappyGoTest, WithoutThrowsThePlayerLearnsWhereTheyComeFrom) {
  Open("City/OperationHappyGoPanel");
  Answer("GC_Show_HappyGo_ActivityDetail",
         R"({"count": 3, "fingerGuessingId": 0, "gridId": 1, "allReward": []})");  // its free throws are used
  Tap("OperationHappyGoPanel/play");
  EXPECT_TRUE(IsOpen("City/MaterialOriginPanel"));
}

TEST_F(HappyGoTest, TheBoardClosesWithTheEvent) {
  // This is 143 hours, one short of six full days, so the hour that passes below ends the event
  // while the board is open.
  ComeBackAfter(6 * 24 - 1);
  Open("City/OperationHappyGoPanel");
  LetHoursPass(1);
  Pass(1);
  EXPECT_FALSE(IsOpen("City/OperationHappyGoPanel"));
}

TEST_F(HappyGoTest, ARefusedThrowLocksNobodyIn) {
  Open("City/OperationHappyGoPanel");
  WillAnswer("GC_HappyGo_Dice", R"({"feedback": -1001})");
  Tap("OperationHappyGoPanel/play");
  Settle();
  Tap("OperationHappyGoPanel/closeButton");
  EXPECT_FALSE(IsOpen("City/OperationHappyGoPanel"));
}

}  // namespace
}  // namespace game::happy_go
