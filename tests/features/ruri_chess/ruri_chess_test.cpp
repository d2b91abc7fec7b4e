/*
 * Plays a board whose points are opened one by one and can bring rewards or a shop with cards. The
 * fixture opens the board, and its helpers clear away what a point brings, so that the next tap
 * reaches the board again. Chess::ElitenewData() is the state that the tests share with the
 * panels: some tests write to it to reach a rare situation quickly. Where a tap must ask the
 * server for nothing, the record of requests is emptied just before it.
 */
#include "data/mirror.h"
#include "features/ruri_chess/cards.h"
#include "panels/CommonRewardPanel.h"
#include "panels/RuriChess_HeroGiveUpCardPanel.h"
#include "panels/RuriChess_MainPanel.h"
#include "panels/RuriChess_ShopPanel.h"
#include "shell/texts.h"
#include "support/game_test.h"

namespace game::ruri_chess {
namespace {

using testing::Contains;

class PaperChessTest : public GameTest {
 protected:
  PaperChessTest() : GameTest("veteran") { Open(panels::RuriChess_MainPanel); }

  // A point's number is its ring and its place there: 12 is the third of the first ring.
  void Explore(int32_t point) {
    Tap(Join("point ", point));
    // The rewards can only be closed once they are up, and several cards may follow one another,
    // hence the loop. A shop is left open for TakeCard or the test.
    Settle();
    while (IsOpen(panels::CommonRewardPanel)) Close(panels::CommonRewardPanel);
  }
  void TakeCard() {
    // Does nothing where no shop has opened, so it can follow each point without a check.
    if (!IsOpen(panels::RuriChess_ShopPanel)) return;
    Tap("cards/0/charm");
    Tap("take");
  }
  static constexpr size_t kFullBag = 4;
  static size_t Charms() { return Chess::ElitenewData()->fightRes->size(); }
  // Looks everywhere until a shop is found with a full bag.
  void EnterShopWithFullBag() {
    for (const int32_t ring : {10, 20, 30}) {
      for (int32_t place = 0; place < 6; ++place) {
        // Once tili is used up, more is bought before the next point is tapped.
        if (Chess::ElitenewData()->tili == 0) {
          Tap("more");
          Tap("OKBtn");
        }
        Explore(ring + place);
        // Checked before TakeCard, so the shop is still open when the test goes on. A shop met
        // with fewer than four cards is used to fill the bag.
        if (Charms() == kFullBag && IsOpen(panels::RuriChess_ShopPanel)) return;
        TakeCard();
      }
    }
  }
};

TEST_F(PaperChessTest, TheWayToACornerOpensItsChestOnceADay) {
  // One point in each ring, from the first to the fourth, because a point too far from the opened
  // ones stays closed.
  for (const int32_t point : {10, 20, 30, 40}) {
    Explore(point);
    TakeCard();
  }
  ASSERT_TRUE(Chess::IsPointOpen(40));
  EXPECT_THAT(Texts("goal"), Contains("You are there! Open the chest."));
  Tap("rewardChest");
  Settle();
  EXPECT_TRUE(IsOpen(panels::CommonRewardPanel));
  Close(panels::CommonRewardPanel);
  SignInAgain();
  Open(panels::RuriChess_MainPanel);
  EXPECT_TRUE(Chess::IsPointOpen(40));
  // Empties the record after the new sign-in, so the check shows that a second tap on today's
  // chest sends nothing.
  Sent();
  Tap("rewardChest");
  EXPECT_THAT(Sent(), testing::IsEmpty());
  for (const int32_t point : {11, 12, 22, 32}) Explore(point);
  EXPECT_FALSE(IsOpen(panels::RuriChess_ShopPanel));  // its cards would add to nothing
  Sent();
  Tap("point 42");  // another corner
  EXPECT_THAT(Sent(), testing::IsEmpty());
}

TEST_F(PaperChessTest, NoTeaIsSoldOnceEverythingIsExplored) {
  // Opens each point and removes its contents in the client's data, which leaves nothing that tea
  // could be used for.
  for (const auto& point : *Chess::ElitenewData()->elitenewInfoBean) {
    point->isOpen = 1;
    point->elitenewKVBean->clear();
  }
  Tap("more");
  EXPECT_FALSE(IsShown("OKBtn"));
  EXPECT_THAT(Texts(), testing::Contains(TextOf("chess_all_explored")));
}

TEST_F(PaperChessTest, FarPointsStayClosed) {
  // Point 32 is in the third ring and nothing before it is open, while 12 is in the first ring and
  // can be reached at once.
  Tap("point 32");
  EXPECT_THAT(Texts(), testing::Contains(TextOf("chess_far")));
  EXPECT_FALSE(Chess::IsPointOpen(32));
  Explore(12);
  EXPECT_TRUE(Chess::IsPointOpen(12));
}

TEST_F(PaperChessTest, WhoeverIsInAClosedShopCanStillLeave) {
  Open(panels::RuriChess_ShopPanel);  // nobody has been there yet
  Tap("RuriChessShopPanel/closeButton");
  Tap("OKBtn");
  EXPECT_FALSE(IsOpen(panels::RuriChess_ShopPanel));
}

TEST_F(PaperChessTest, AShopThatIsOpenIsLeftBeforeTheWayGoesOn) {
  const auto& points = *Chess::ElitenewData()->elitenewInfoBean;
  constexpr int32_t kShop = 4;
  const auto shop = std::ranges::find(points, kShop, &ElitenewInfoBean::type);
  (*shop)->isOpen = 1;  // it was so when the game ended
  Sent();
  // The first ring could be entered from the start, but the open shop goes first: the tap brings
  // it up and sends no request.
  Tap("point 10");
  EXPECT_TRUE(IsOpen(panels::RuriChess_ShopPanel));
  EXPECT_THAT(Sent(), testing::IsEmpty());
}

TEST_F(PaperChessTest, AFullBagHasToGiveUpACardForANewOne) {
  EnterShopWithFullBag();
  Tap("take");
  EXPECT_FALSE(IsShown("OKBtn"));  // nothing is chosen
  // The card at the front is the one given up below. The bag stays at four cards, so only a
  // changed front shows that the exchange took place.
  const int32_t old = Chess::ElitenewData()->fightRes->front();
  Tap("cards/0/charm");
  Tap("take");
  Tap("OKBtn");
  ASSERT_TRUE(IsOpen(panels::RuriChess_HeroGiveUpCardPanel));
  Tap("RuriChessGiveUpCardPanel/cards/0/charm");
  Tap("giveUp");
  EXPECT_FALSE(IsOpen(panels::RuriChess_ShopPanel));
  EXPECT_EQ(Charms(), kFullBag);
  EXPECT_NE(Chess::ElitenewData()->fightRes->front(), old);
}

TEST_F(PaperChessTest, WhoeverKeepsAllCardsLeavesTheShop) {
  EnterShopWithFullBag();
  Tap("cards/0/charm");
  Tap("take");
  Tap("OKBtn");
  // Closing this panel means keeping all four cards. The shop closes with it and the new card is
  // not taken.
  Tap("RuriChessGiveUpCardPanel/closeButton");
  EXPECT_FALSE(IsOpen(panels::RuriChess_ShopPanel));
  EXPECT_EQ(Charms(), kFullBag);
}

}  // namespace
}  // namespace game::ruri_chess
