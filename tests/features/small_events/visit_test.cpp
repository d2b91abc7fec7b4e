/*
 * Takes one player through three evenings of events, a day apart, and then logs in again to see
 * whether everything was kept. The helpers of the fixture sign a day of the month and walk the
 * dice board, closing any reward notices on the way, since an open notice would be in the way of
 * the next tap. Values to compare are noted right after the step that last changes them.
 */
#include "data/festival_board/zillionaire_data_center.h"
#include "data/items/owned.h"
#include "data/sign_in/sign_in_logic.h"
#include "data/wishes/wish_events.h"
#include "enums/items.h"
#include "support/game_test.h"

namespace game {
namespace {

using testing::Contains;
using testing::Not;

// Who comes on three evenings and takes part in everything finds it so at the next login.
class TimedEventsTest : public GameTest {
 protected:
  TimedEventsTest() : GameTest("reveller") {}

  // Waits for outstanding answers first, as they may still bring a notice. One reward can follow
  // another, so it closes them until none is open.
  void CloseNotices() {
    Settle();
    while (IsOpen("Global/CommonRewardPanel")) Close("Global/CommonRewardPanel");
  }
  // Of the month. The sample player has signed all days before the 12th.
  void SignDay(int day) {
    Open("City/SignInPanel");
    // Cells count from 0, so day 12 is cell 11.
    Tap(Join("monthGrid/listGrid/", day - 1, "/icon"));
    CloseNotices();
    Close("City/SignInPanel");
  }
  static int32_t Cell() { return ZillionaireDataCenter::State().CurrentGridID; }
  // Needs the board to be open. The frames let the piece finish its walk. If it ends on a destiny
  // field, a card is chosen and confirmed before the next throw is possible.
  void ThrowDice() {
    Tap("throw");
    Frames(300);
    CloseNotices();
    if (!IsOpen("City/BigRichManDestinyBall")) return;
    Tap("card2");
    Pass(1);
    Tap("goOn");
    CloseNotices();
  }
  // Until the player is so far back that he must have passed the start.
  void GoRoundTheBoard() {
    constexpr int32_t kFurthestBack = 7;  // where a card may lead
    Open("City/BigRichManPanel");
    if (IsOpen("City/BigRichManPopDicePanel")) Tap("BigRichManPopDicePanel/sure");
    // Goes on while the player has moved forwards or only a little back. From cell 30 to 27 gives
    // 3 and another throw, from 30 to 2 gives 28 and the end. The first check is 0 minus the
    // present cell, which is never 7 or more, so at least one throw is made.
    for (int32_t from = 0; from - Cell() < kFurthestBack;) {
      // Ends the loop when the dice run out. A failed ASSERT leaves only this method, and the test
      // that called it goes on.
      ASSERT_GT(ZillionaireDataCenter::State().NormalDiceNum, 0);
      from = Cell();
      ThrowDice();
    }
    Close("City/BigRichManPanel");
  }
};

TEST_F(TimedEventsTest, WhatWasSignedPlayedAndClaimedIsKept) {
  SignDay(12);
  GoRoundTheBoard();
  const int32_t cell = Cell();
  Open("City/AnniversaryWishPanel");
  Tap("wishBtn");
  Tap("confirm");
  Tap("ownSteps/chests/1/box");
  CloseNotices();
  const int64_t wishes = WishingWellDataCenter::State().PersonWishNum;

  ComeBackAfter(24);
  SignDay(13);
  Open("City/RoulettePanel");
  Tap("oneBtn");
  // Time for the wheel to stop before its reward panel is closed.
  Pass(5);
  Settle();
  Close("City/RoulettleRewardPanel");
  Close("City/RoulettePanel");
  Open("City/AdvertRoulettePanel");
  Tap("lotteryBtn");
  Pass(5);
  CloseNotices();
  Close("City/AdvertRoulettePanel");
  Open("City/BettingPanel");
  for (int play = 0; play < 2; ++play) {
    Tap("playBtn");
    Frames(300);
    Tap("thanks");
  }
  Close("City/BettingPanel");

  ComeBackAfter(24);
  SignDay(14);
  Open("City/GrowthTaskPanel");
  Tap("tasks/listView/listGrid/0/state/collect");
  CloseNotices();
  Close("City/GrowthTaskPanel");
  Open("City/OperationActivityInstanceMaterialExchangePanel");
  Tap("listGrid/2/exchangeBtn");
  CloseNotices();
  Close("City/OperationActivityInstanceMaterialExchangePanel");
  Open("City/SurveyPanel");
  Tap("SurveyPanel/listGrid/1");
  Tap("0/options/1");
  // The text answer is still empty, so nothing is handed in yet. The second "send", after typing,
  // completes the survey.
  Tap("SurveyListPanel/send");  // leads to what is missing
  Type("1/textRow/input", "Wren");
  Tap("SurveyListPanel/send");
  CloseNotices();
  // Noted after the last reward of the evening, so the login must not change it.
  const int64_t gems = OwnedCount(EItemType::Diamond);

  SignInAgain();
  EXPECT_EQ(OwnedCount(EItemType::Diamond), gems);
  // The score that the single spin on the second evening brought.
  EXPECT_EQ(OwnedCount(EItemType::RouletteScore), 10);
  Open("City/SignInPanel");
  // Days 12, 13 and 14 were signed on top of the 11 that the player already had.
  EXPECT_EQ(SignInLogic::GetSignInDays(EmSignInType::thirtyDays), 14);
  Open("City/BigRichManPanel");
  EXPECT_EQ(Cell(), cell);
  Open("City/AnniversaryWishPanel");
  EXPECT_EQ(WishingWellDataCenter::State().PersonWishNum, wishes);
  Open("City/GrowthTaskPanel");
  EXPECT_THAT(Texts("tasks"), Not(Contains("Collect")));
  Open("City/OperationActivityInstanceMaterialExchangePanel");
  EXPECT_THAT(Texts("listGrid/2"), Contains("9 of 10 left"));
  Open("City/SurveyPanel");
  EXPECT_FALSE(IsShown("SurveyPanel/listGrid/1"));
}

}  // namespace
}  // namespace game
