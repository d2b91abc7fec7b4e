/*
 * Plays a treasure search from its first task to the treasure, then the shops beside it. The
 * helpers build on one another: BeginSearch collects a task and starts the search, TapNextCell
 * picks the cell that can be entered, and Step deals with it and waits for the outcome. Tests read
 * the position and the rewards from Search::Data and the rest from the panel's labels. Reward
 * panels come up in between and have to be closed before the next tap.
 */
#include "core/deadline.h"
#include "data/items/owned.h"
#include "features/treasure_search/rules.h"
#include "panels/CommonRewardPanel.h"
#include "panels/UISearchTreasureActivityPanel.h"
#include "support/game_test.h"

namespace game::treasure_search {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

class TreasureSearchTest : public GameTest {
 protected:
  TreasureSearchTest() : GameTest("reveller") { Open(panels::UISearchTreasureActivityPanel); }

  // Settling comes first, so that rewards still on their way are open when the loop looks. It is a
  // loop because closing one panel may reveal another.
  void CloseRewards() {
    Settle();
    while (IsOpen(panels::CommonRewardPanel)) Close(panels::CommonRewardPanel);
  }
  // The first task has to be collected before the search starts: the map has 8 of its 9 pieces
  // until then.
  void BeginSearch() {
    Tap("tasks/0/collect");
    CloseRewards();
    Tap("searchBtn");
    Pass(1);
  }
  // The cells are numbered row by row.
  void TapNextCell() {
    // The index runs on from row to row. With one cell in the first row, the second cell of the
    // next row has index 2. The search stops at the first cell in reach.
    int index = 0;
    for (const auto& [number, row] : Search::Data().mapAllDatas.mapDataDic) {
      for (const auto& cell : row) {
        if (ReachOf(*cell) == Reach::Next) return Tap(Join("cells/", index));
        ++index;
      }
    }
  }
  void Step() {
    TapNextCell();
    // A cell offers either a single action or several choices, of which the first is taken.
    Tap(IsShown("action") ? "action" : "choice1/choose");
    for (int i = 0; i < 3; ++i) {  // a scuffle, the answer, and the way there
      Pass(1.5);
      Settle();
    }
  }
};

TEST_F(TreasureSearchTest, NothingLeadsToATaskThatOnlyTakesTime) {
  const auto tasks = TaskLines(Search::Data().taskItemDatas);
  // The task is found by its title, so its place in the list may change.
  const auto visits = std::ranges::find(tasks, "Come to the city on 3 days", &RewardLine::title);
  ASSERT_NE(visits, tasks.end());
  EXPECT_EQ(visits->state, RewardState::NotYet);
}

TEST_F(TreasureSearchTest, TheLastPieceLeadsToTheTreasure) {
  EXPECT_THAT(Texts("pieces"), ElementsAre("Pieces of the map: 8 of 9"));
  BeginSearch();
  for (int step = 0; step < 12; ++step) Step();
  // Twelve steps have to end exactly on the treasure's cell, or the taps below would mean nothing.
  ASSERT_EQ(Search::Data().mapAllDatas.curPos, Search::endPointId);
  EXPECT_THAT(Texts("about"), ElementsAre(HasSubstr("Tap it")));
  const auto found = Search::Data().mapAllDatas.rewardList;
  ASSERT_GT(found->size(), 2u);
  Tap("treasure");
  CloseRewards();
  // Checked twice, once right after the find and once after signing in again, when the client has
  // to learn it from the server.
  const auto promises_no_other = [&] {
    EXPECT_THAT(Texts("pieces"), ElementsAre("The treasure of this search is yours."));
    EXPECT_FALSE(IsShown("searchBtn"));
  };
  promises_no_other();
  SignInAgain();
  Open(panels::UISearchTreasureActivityPanel);
  promises_no_other();
}

TEST_F(TreasureSearchTest, AStepTellsWhatItHasFound) {
  BeginSearch();
  TapNextCell();
  Tap(IsShown("action") ? "action" : "choice1/choose");
  bool told = false;
  // The message may be gone soon, so the test looks every 10 frames, for 300 at most. Value only
  // returns a bool and doesn't fail the test on a miss.
  for (int i = 0; i < 30 && !told; ++i) {
    Frames(10);
    told = testing::Value(Texts(), Contains(HasSubstr("You have found")));
  }
  EXPECT_TRUE(told);
}

TEST_F(TreasureSearchTest, ARefusedStepCanBeTakenAgain) {
  BeginSearch();
  Serve(Serving::Refusing);
  Step();
  Serve(Serving::Usual);
  constexpr int32_t kFirstCell = 101, kSecondRow = 200;  // positions count a hundred for each row
  // The refused step leaves the position at 101, the first cell of row one, so the next Step tries
  // again from there and gets beyond 200.
  EXPECT_EQ(Search::Data().mapAllDatas.curPos, kFirstCell);
  Step();
  EXPECT_GT(Search::Data().mapAllDatas.curPos, kSecondRow);
}

TEST_F(TreasureSearchTest, PointsBuyThingsUntilTheyAreSoldOut) {
  Tap("exchange");
  EXPECT_THAT(Texts("points"), ElementsAre("260"));
  Tap("goodsGrid/1/buy");
  Tap("OKBtn");
  CloseRewards();
  EXPECT_THAT(Texts("points"), ElementsAre("170"));
  // Three of three are bought while 500 points would easily cover the price of 5, so only the
  // limit can stop the purchase.
  Answer("GC_Show_Brave_Mall",
         R"({"cashNum": 500, "braveMallList": [{"goodId": 1, "buyCount": 3, "limitCount": 3, "price": 5,
             "rewardData": {"rewardKind": 8, "rewardId": 201, "rewardCount": 1}}]})");
  Sent();
  Tap("goodsGrid/0/buy");
  EXPECT_THAT(Sent(), testing::IsEmpty());
  EXPECT_THAT(Texts("goodsGrid/0"), Contains("Sold out"));
}

TEST_F(TreasureSearchTest, TheParcelIsSoldForMoneyOnce) {
  Tap("gifts");
  EXPECT_THAT(Texts("goodsGrid/0/buy"), ElementsAre("32"));  // less than usual, of a price that nobody tells
  Tap("goodsGrid/4/money");
  CloseRewards();
  Close("City/UIRechargeRebateOperationPanel");
  EXPECT_THAT(Texts("goodsGrid/4"), Contains("Sold out"));
}

TEST_F(TreasureSearchTest, OnceTheTasksAreOverOnlyTheTradeIsLeft) {
  // Five and a half days later the tasks have ended but the trade is still open. With nothing
  // behind the shop, closing it closes the whole panel.
  ComeBackAfter(24 * 5 + 12);
  Open(panels::UISearchTreasureActivityPanel);
  EXPECT_TRUE(IsShown("shopFrame"));
  Tap("closeShop");
  EXPECT_FALSE(IsOpen(panels::UISearchTreasureActivityPanel));
}

TEST_F(TreasureSearchTest, TheOutfittersShopTurnsIntoTheTradeWhenTheTasksEnd) {
  Tap("gifts");
  ASSERT_THAT(Texts("shopTitle"), ElementsAre("Outfitter"));
  const std::string soon = Join(R"({"buyTime": )", ServerNow() + 3000, "}");
  // WillAnswer prepares the same end for requests the panel makes itself, while Answer delivers it
  // now. With Answer alone, a later request could bring back the old end.
  WillAnswer("GC_Show_Treasure", soon);
  Answer("GC_Show_Treasure", soon);
  Pass(5);
  Settle();
  EXPECT_THAT(Texts("shopTitle"), ElementsAre("Treasure Trade"));
}

}  // namespace
}  // namespace game::treasure_search
