/*
 * Checks the festival board from the way back of its piece up to throws, destiny cards and bought
 * dice. Tests either tap the dice and let the test server decide, or use Thrown() to play a chosen
 * result as if the server had sent it. The board's state is read through Board(), and Walk() has
 * to run before a test relies on where the piece ended up.
 */
#include "data/items/owned.h"
#include "engine/ui/toggle.h"
#include "enums/items.h"
#include "features/festival_board/board.h"
#include "shell/texts.h"
#include "support/game_test.h"

namespace game::festival_board {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

TEST(FestivalBoard, ThePieceWalksBackOverTheStart) {
  // The way leaves out the cell it starts from and includes its goal. From 3 back to 18 on 20
  // cells it passes 2 and 1, then goes on at 20, 19 and 18.
  EXPECT_THAT(WayBack(3, 18, 20), ElementsAre(2, 1, 20, 19, 18));
  EXPECT_THAT(WayBack(9, 7, 20), ElementsAre(8, 7));
  // The same start and goal mean a full round of 20 steps, not standing still.
  EXPECT_EQ(WayBack(5, 5, 20).size(), 20u);
  // Cell 30 does not exist on a board of 20, so there is no way to it.
  EXPECT_THAT(WayBack(1, 30, 20), IsEmpty());
}

class FestivalBoardTest : public GameTest {
 protected:
  FestivalBoardTest() : GameTest("reveller") {
    Open("City/BigRichManPanel");
    // The dice popup does not come up for certain, but when it does it has to be confirmed before
    // the board can be tapped.
    if (IsOpen("City/BigRichManPopDicePanel")) Tap("BigRichManPopDicePanel/sure");
  }
  static const ZillionaireState& Board() { return ZillionaireDataCenter::State(); }
  void Walk() {
    // Gives the piece time to walk its path before waiting for the rest to settle.
    Frames(300);
    Settle();
  }
  // The path is a JSON list of the cells passed, and the cell is where the piece ends. Value and
  // score are fixed at 7 and 50.
  void Thrown(int32_t event, std::string_view path, int32_t cell) {
    Answer("GC_ChessPlay_Operate",
           Join(R"({"type": 1, "value": 7, "nowScore": 50, "nowGrild": )", cell, R"(, "eventId": )", event,
                R"(, "CrossChessGrildList": )", path, "}"));
  }
};

TEST_F(FestivalBoardTest, AThrowIsWalkedAndKept) {
  const int32_t dice = Board().NormalDiceNum;
  for (int throws = 0; throws < 5; ++throws) {
    Tap("throw");
    Walk();
    // A throw may end on a destiny cell, whose panel must be finished before the next throw can be
    // tapped.
    if (IsOpen("City/BigRichManDestinyBall")) {
      Tap("card2");
      Pass(1);
      Tap("goOn");
      Settle();
    }
  }
  const auto kept = [] {
    return std::tuple(Board().CurrentGridID, Board().CurrentIntegral, Board().NormalDiceNum,
                      Board().AnyDiceNum, Board().CacheEventID);
  };
  const auto seen = kept();
  EXPECT_LT(Board().NormalDiceNum, dice + 5);
  SignInAgain();
  Open("City/BigRichManPanel");
  // Signing in again loads the state anew, so equal tuples mean that the server kept the same
  // values.
  EXPECT_EQ(kept(), seen);
}

TEST_F(FestivalBoardTest, AChosenNumberIsWalked) {
  const int32_t dice = Board().AnyDiceNum;
  Tap("choose");
  Tap("face2");
  Walk();
  // Two steps from cell 1.
  EXPECT_EQ(Board().CurrentGridID, 3);  // stars
  EXPECT_EQ(Board().AnyDiceNum, dice - 1);
  EXPECT_GT(Board().CurrentIntegral, 35);
}

TEST_F(FestivalBoardTest, DestinyShowsWhatWasDrawnAndHoldsItForTheNextThrow) {
  constexpr int32_t kDestiny = 2;  // an event
  Thrown(kDestiny, R"([{"grildId": 5, "level": 1}])", 5);
  Walk();
  ASSERT_TRUE(IsOpen("City/BigRichManDestinyBall"));
  // While the destiny panel is open the state still holds the old cell. The new one is taken over
  // when the panel closes.
  EXPECT_NE(Board().CurrentGridID, 5);
  Tap("card1");
  Pass(1);
  EXPECT_THAT(Texts("card1"), Contains(TextOf("chessPlay13")));
  Serve(Serving::Silent);  // the server knows nothing of this throw
  Close("City/BigRichManDestinyBall");
  EXPECT_EQ(Board().CurrentGridID, 5);
  EXPECT_THAT(Texts("destiny"), Contains(TextOf("chessPlay13")));
}

TEST_F(FestivalBoardTest, AfterALostThrowThePlayerMayTryAgain) {
  const int32_t cell = Board().CurrentGridID;
  Serve(Serving::Refusing);
  Tap("throw");
  Serve(Serving::Usual);
  EXPECT_EQ(Board().CurrentGridID, cell);
  // A second throw proves that the refused one did not leave the board waiting for an answer.
  Tap("choose");
  Tap("face1");
  Walk();
  EXPECT_EQ(Board().CurrentGridID, cell + 1);
}

TEST_F(FestivalBoardTest, TheNextFestivalKeepsNothingOfAThrowFromTheLast) {
  Thrown(0, R"([{"grildId": 3, "level": 1}, {"grildId": 4, "level": 2}])", 4);
  // Far fewer frames than Walk() takes, so the new festival begins while the piece is still under
  // way. The Walk() after it gives the old throw time to do harm if it still could.
  Frames(5);
  Answer("GC_ChessPlay", R"({"endTime": 3600000, "nowScore": 0, "nowGrild": 1})");
  Walk();
  EXPECT_EQ(Board().CurrentIntegral, 0);
  EXPECT_EQ(Board().CurrentGridID, 1);
  EXPECT_THAT(Texts("score"), Contains("0"));
}

TEST_F(FestivalBoardTest, WhoeverDoesNotWaitSaysItOnce) {
  Tap("skip");
  Close("City/BigRichManPanel");
  Open("City/BigRichManPanel");
  // The panel was closed and opened in between, so the value comes from what was stored and not
  // from the old toggle.
  EXPECT_TRUE(Find("skip").GetComponent<UIToggle>()->Value());
}

TEST_F(FestivalBoardTest, DiceAreBoughtForGems) {
  const int64_t gems = OwnedCount(EItemType::Diamond);
  const int32_t dice = Board().NormalDiceNum;
  Tap("buyDice");
  // Raises the amount from one to two, which makes 80 gems for two dice.
  Tap("plus");
  Tap("confirm");
  EXPECT_EQ(OwnedCount(EItemType::Diamond), gems - 80);
  EXPECT_EQ(Board().NormalDiceNum, dice + 2);
}

}  // namespace
}  // namespace game::festival_board
