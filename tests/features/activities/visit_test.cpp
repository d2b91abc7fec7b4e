/*
 * Plays through a row of event screens as one player, claiming, buying and playing on each, then
 * signs in again and checks that the screens still show it. The fixture registers its bag answer
 * and signs in before the test body runs. Its helpers open a screen or make one move and then
 * close what popped up, so that the next tap reaches the screen below. The second half rests on
 * the first: what it expects after the new login is the outcome of the steps before it.
 */
#include "data/items/owned.h"
#include "enums/functions.h"
#include "enums/items.h"
#include "support/game_test.h"

namespace game {
namespace {

using testing::Contains;
using testing::Not;

constexpr int32_t kEvenings = 24, kExchange = 31, kPacks = 440;  // types of activities

// A visitor of the events takes something of everything, and finds it so at the next login.
class EventVisitTest : public GameTest {
 protected:
  EventVisitTest() : GameTest("reveller") {
    // Registered ahead of the new login, so that the login already runs with these 60 items in the
    // answer.
    WillAnswer("GC_Show_ItemBagInfo_List",
               R"({"showItemBagList": [{"key": 1, "itemId": 1014, "count": 60}]})");  // to throw the dice
    SignInAgain();
  }

  void ShowEvent(int32_t type) { Open("City/OperationActivity", {type}); }
  void ShowPass() {
    Open("City/RechargeCompilationPanel", {static_cast<int32_t>(EmFunctionID::ArtifactBattlepass)});
    CloseNotices();
  }
  // What pops up by itself.
  void CloseNotices() {
    // Rewards may come one after another, hence the loop. The other two are looked for only after
    // a second wait, when the rewards are gone.
    Settle();
    while (IsOpen("Global/CommonRewardPanel")) Close("Global/CommonRewardPanel");
    Settle();
    if (IsOpen("Global/UILogPanel")) Close("Global/UILogPanel");
    if (IsOpen("City/UIRechargeRebateOperationPanel")) Close("City/UIRechargeRebateOperationPanel");
  }
  // A throw may lead to a game of rock, paper, scissors.
  void ThrowDice() {
    Tap("OperationHappyGoPanel/play");
    Frames(90, 0.05);
    CloseNotices();
    if (!IsOpen("City/OperationHappyGoPanel_mora")) return;
    Tap("hands/cloth");
    Pass(1.5);
    Tap("OperationHappyGoPanel_mora/leave");
    CloseNotices();
  }
  // Matches turns the matcher into a plain yes or no, so that the loop over the throws can ask
  // without failing the test.
  bool IsInSecondRound() const {
    return testing::Matches(Contains("Second round"))(Texts("OperationHappyGoPanel/round"));
  }
  void ShakeTree() {
    Tap("MoneyTreePanel/start");
    Pass(6);
    Frames(400, 0.05);  // the game of skill takes short steps only
    Settle();
    Tap("MoneyTreePanel/take");
    Settle();
  }
};

TEST_F(EventVisitTest, WhatWasClaimedBoughtAndPlayedIsKept) {
  ShowEvent(kEvenings);
  Tap("goalsView/listGrid/0/collect");
  CloseNotices();

  ShowEvent(kExchange);
  Tap("exchangeView/offers/0/buy");
  Tap("OperationActiviyMulBuy/confirm");
  CloseNotices();

  ShowEvent(kPacks);
  Tap("packsView/listGrid/1/money");
  CloseNotices();

  ShowPass();
  EXPECT_TRUE(IsShown("artifactPass/tierGrid/0/paid1/lock"));
  Tap("artifactPass/buyPass");
  Tap("RechargeArtifactBattlePass/buy");
  CloseNotices();
  Close("City/RechargeArtifactBattlePass");
  Tap("artifactPass/tierGrid/0/free");
  CloseNotices();
  EXPECT_FALSE(IsShown("free/ready"));
  Close("City/RechargeCompilationPanel");

  Open("City/OperationHappyGoPanel");
  // The cap of 30 ends the loop if the round never changes; the check after the new login would
  // then fail.
  for (int thrown = 0; thrown < 30 && !IsInSecondRound(); ++thrown) ThrowDice();
  Close("City/OperationHappyGoPanel");

  Open("City/MoneyTreePanel");
  Tap("MoneyTreePanel/start");
  Tap("MoneyTreePanel/buyPot");
  CloseNotices();
  // Counted after the pot was bought, so that its price cannot pass for a change made by the
  // trees.
  const int64_t gems = OwnedCount(EItemType::Diamond);
  for (int tree = 1; tree <= 5; ++tree) ShakeTree();
  EXPECT_NE(OwnedCount(EItemType::Diamond), gems);
  EXPECT_TRUE(IsShown("MoneyTreePanel/done"));

  SignInAgain();
  ShowEvent(kEvenings);
  EXPECT_THAT(Texts("goalsView"), Not(Contains("Collect")));
  ShowEvent(kExchange);
  // One was bought above, and 5 - 1 = 4.
  EXPECT_THAT(Texts("exchangeView/offers/0"), Contains("4 of 5 left"));
  ShowEvent(kPacks);
  EXPECT_THAT(Texts("packsView/listGrid/1"), Contains("Sold out"));
  ShowPass();
  EXPECT_TRUE(IsShown("free/taken"));
  EXPECT_TRUE(IsShown("paid1/taken"));
  Open("City/OperationHappyGoPanel");
  EXPECT_TRUE(IsInSecondRound());
  Open("City/MoneyTreePanel");
  EXPECT_TRUE(IsShown("MoneyTreePanel/done"));
}

}  // namespace
}  // namespace game
