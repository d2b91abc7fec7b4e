/*
 * Checks the two markets that share one panel: buying, refreshing and what is shown of prices and
 * limits. Most tests open a market, replace lists or counters by answers of their own, tap, and
 * compare what the player owns or what was sent. The markets number their offers independently, so
 * several cases make sure that a list or a question of one is not taken for the other's.
 */
#include "protocol/mystery_shop.h"
#include "data/items/owned.h"
#include "data/role/role_data_center.h"
#include "enums/items.h"
#include "features/mystery_shop/offers.h"
#include "panels/BlackMarketOpenTipPanel.h"
#include "panels/CombineShopPanel.h"
#include "shell/game_state.h"
#include "support/game_test.h"

namespace game::mystery_shop {
namespace {

using testing::Contains;
using testing::ElementsAre;

class MysteryShopTest : public GameTest {
 protected:
  MysteryShopTest() : GameTest("veteran") {}
  // The second argument picks the market within the tab that the first one opens.
  void OpenMarket(Market market) { Open(panels::CombineShopPanel, {1, static_cast<int32_t>(market)}); }
};

TEST_F(MysteryShopTest, TheCitysMarketSellsEachOfferOnce) {
  GameStateManager::Instance().Start(SceneStart::City);
  Settle();
  Tap("SceneUIPanelCity/market");
  Pass(0.5);
  Settle();
  ASSERT_TRUE(IsShown("marketGrid/0/buy"));
  const int64_t gems = OwnedCount(EItemType::Diamond);
  Tap("marketGrid/0/buy");
  EXPECT_EQ(OwnedCount(EItemType::Diamond), gems);  // before the question is answered
  // A new list arrives while the question is open; the answer must still buy the offer that was
  // asked about.
  MysteryShopCGMessage::CG_Show_MysteryShop();      // as at the end of the wait for a free refresh
  Settle();
  Tap("OKBtn");
  EXPECT_LT(OwnedCount(EItemType::Diamond), gems);
  EXPECT_TRUE(IsShown("marketGrid/0/soldOut"));
  // After a new login the offer must still be sold out, so the server has to remember the
  // purchase.
  SignInAgain();
  OpenMarket(Market::Mystery);
  EXPECT_TRUE(IsShown("marketGrid/0/soldOut"));
}

TEST_F(MysteryShopTest, ItAsksBeforeItTakesMostOfTheGold) {
  constexpr std::string_view kCandles = R"({"MysteryShopInfoList": [{"shopId": 13}]})";  // for 30,000 gold
  // The limit is half of the gold: 30,000 of 59,999 is more than half and asks, 30,000 of 60,000
  // is exactly half and does not.
  for (const auto& [gold, asks] : {std::pair(59'999, true), {60'000, false}}) {
    OpenMarket(Market::Mystery);
    RoleDataCenter::Resources().gold = gold;
    Answer("GC_MysteryShop_List", kCandles);
    Tap("marketGrid/0/buy");
    EXPECT_EQ(IsShown("OKBtn"), asks) << gold;
    Close(panels::CombineShopPanel);
  }
}

TEST_F(MysteryShopTest, TheBlackMarketIsRefreshedForFreeAndThenForSouls) {
  Answer("GC_War_BlackMarketeer");
  Open(panels::BlackMarketOpenTipPanel);
  Tap("look");
  EXPECT_THAT(Texts("freeLeft"), ElementsAre("Free refreshes: 3 of 3"));
  EXPECT_THAT(Texts("refresh"), Contains("Refresh for free"));
  const int64_t souls = OwnedCount(EItemType::herosoul);
  // The three free refreshes must leave the souls alone; the fourth costs 200.
  for (int free = 0; free < 3; ++free) Tap("refresh");
  EXPECT_EQ(OwnedCount(EItemType::herosoul), souls);
  Tap("refresh");
  EXPECT_EQ(OwnedCount(EItemType::herosoul), souls - 200);

  Answer("GC_Show_BlackMarketeer", R"({"refreshTimes": 0, "freeRefreshTimes": 0})");
  // Empties the list of sent messages, so a refresh without any left must not reach the server.
  Sent();
  Tap("refresh");
  EXPECT_THAT(Sent(), ElementsAre());
}

TEST_F(MysteryShopTest, WhatTheBlackMarketAsksEndsWithIt) {
  Answer("GC_War_BlackMarketeer");
  Open(panels::BlackMarketOpenTipPanel);
  Tap("look");
  // Both markets get an offer number 7, so a purchase sent to the wrong one would look valid.
  WillAnswer("GC_MysteryShop_List", R"({"MysteryShopInfoList": [{"shopId": 7}]})");
  Answer("GC_BlackMarketeer_List", R"({"BlackMarketeerInfoList": [{"shopId": 7}]})");  // for gems
  Answer("GC_Show_BlackMarketeer", R"({"blackMarketeerResident": 0, "blackMarketeercdTime": 3000})");
  Tap("marketGrid/0/buy");
  // The 3000 milliseconds that the black market has left run out while its question is still open.
  Pass(4);
  Settle();
  Sent();
  Tap("OKBtn");
  EXPECT_THAT(Sent(), ElementsAre()) << "the mystery shop has an offer of the same number";
}

TEST_F(MysteryShopTest, MoreRefreshesArePromisedOnlyBelowTheHighestVipLevel) {
  OpenMarket(Market::Mystery);
  Answer("GC_Show_MysteryShop", R"({"refreshTimes": 0, "freeRefreshTimes": 0})");
  // The texts are compared as a whole, so at level 15 the hint about higher levels has to be
  // missing.
  for (const auto& [vip, says] :
       {std::pair(0, "You have no refreshes left today. Higher VIP levels have more."),
        {15, "You have no refreshes left today."}}) {
    RoleDataCenter::Info().vipLv = vip;
    Tap("refresh");
    EXPECT_THAT(Texts(), Contains(says));
    Pass(5);
  }
}

TEST_F(MysteryShopTest, WhoHasTokensSeesHowManyAreLeftForRefreshes) {
  Answer(
      "GC_UpDate_ItemBagInfo_List",
      R"({"bagType": 2, "updateItemBagList": [{"key": 9208, "itemId": 208, "count": 12, "statusType": 1}]})");
  OpenMarket(Market::Mystery);
  Answer("GC_Show_MysteryShop", R"({"refreshTimes": 5, "freeRefreshTimes": 0})");
  // Twelve tokens held against one needed; with no free refresh left, the cost is shown.
  EXPECT_THAT(Texts("refreshCost"), ElementsAre("12/1"));
}

// An answer of the other market comes when the player has changed the tab.
TEST_F(MysteryShopTest, EachMarketShowsOnlyItsOwnGoods) {
  OpenMarket(Market::Mystery);
  const auto before = Texts("marketGrid");
  // Replaces the black market's list while the mystery shop is on the screen, whose goods must
  // stay as they were.
  Answer("GC_BlackMarketeer_List", R"({"BlackMarketeerInfoList": [{"shopId": 1}]})");
  EXPECT_EQ(Texts("marketGrid"), before);
}

TEST_F(MysteryShopTest, OnlyTheBlackMarketTakesItsDiscountOffThePrice) {
  const auto ours = OfferOf(Market::Mystery, 1, false), theirs = OfferOf(Market::Black, 1, false);
  EXPECT_EQ(ours->price, Cost(EItemType::Diamond, 0, 160));
  EXPECT_EQ(ours->formerPrice, 200);
  // 700 less 20 percent is 560.
  EXPECT_EQ(theirs->price, Cost(EItemType::herosoul, 0, 560));
  EXPECT_EQ(theirs->formerPrice, 700);
  EXPECT_EQ(theirs->discount, 20);
  constexpr int32_t kHeroOfThePieces = 10126;
  EXPECT_EQ(theirs->neededHero, kHeroOfThePieces);
  // An offer that is not tied to a hero has 0 here.
  EXPECT_EQ(OfferOf(Market::Black, 3, false)->neededHero, 0);
}

}  // namespace
}  // namespace game::mystery_shop
