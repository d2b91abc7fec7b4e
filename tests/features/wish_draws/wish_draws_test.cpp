/*
 * Tests the wish draws, from the rule that picks their price to the board and the show of prizes.
 * The price test needs no game. The other tests tap through the board or hand in the result of a
 * draw, which chooses the prizes and so decides whether a hero makes an entrance. The okBtn marks
 * the end of a show: it stays hidden until the prizes have been shown.
 */
#include "tables/rows/wish_draws.h"
#include "data/items/owned.h"
#include "data/recruit/horoscope_data_center.h"
#include "enums/items.h"
#include "features/wish_draws/prices.h"
#include "panels/TalkPanel.h"
#include "support/game_test.h"

namespace game::wish_draws {
namespace {

using testing::Contains;
using Vow = HoroscopeDataCenter;

constexpr int32_t kDreamCatcher = 1061;  // the item that pays

TEST(VowPrices, ItemsPayOnlyIfThereAreEnoughForAllDraws) {
  vowConstantTemplateVO rules;
  // Kind, id and count, separated by bars: one draw costs one item 1061 and ten draws cost ten.
  rules.oneDraw = "8|1061|1";
  rules.tenDraw = "8|1061|10";
  rules.payDiamond = 180;
  const Cost one(EItemType::NormalItem, kDreamCatcher, 1), ten(EItemType::NormalItem, kDreamCatcher, 10);
  const auto gems = [](int64_t count) { return Cost(EItemType::Diamond, 0, count); };
  struct Case {
    int64_t held;
    Cost once, ten;
  };
  // With 9 items held, one draw takes an item, but ten draws cost 10 * 180 = 1800 gems in full:
  // items and gems are not mixed. The tenth item tips the balance.
  for (const auto& [held, once, all] :
       {Case{0, gems(180), gems(1800)}, Case{9, one, gems(1800)}, Case{10, one, ten}}) {
    EXPECT_EQ(PriceOfDraws(rules, 1, held), once) << held;
    EXPECT_EQ(PriceOfDraws(rules, 10, held), all) << held;
  }
}

class WishDrawsTest : public GameTest {
 protected:
  WishDrawsTest() : GameTest("reveller") { OpenTab(); }

  // The argument picks the tab at once; EarlyVisitTest leaves it out and taps the tab itself.
  void OpenTab() { Open("City/DirectionalRecruitEntranceUIpanel", {1}); }
  static int64_t Catchers() { return OwnedCount(EItemType::NormalItem, kDreamCatcher); }
};

TEST_F(WishDrawsTest, TenDrawsArePaidAndShown) {
  Tap("tenBtn");
  Pass(2);
  Settle();
  ASSERT_TRUE(IsOpen("City/HoroscopeRewardPanel"));
  EXPECT_EQ(Vow::State().lottoRewardList.size(), 10);
  // Twelve are held at the start: ten draws leave 2, and a single draw leaves 11 in the test of
  // the refused one.
  EXPECT_EQ(Catchers(), 2);
  Tap("HoroscopeRewardPanel");  // shows all at once, unless a hero makes an entrance
  SignInAgain();
  EXPECT_EQ(Catchers(), 2);
}

TEST_F(WishDrawsTest, ATapShowsTheRestOfThePrizesAtOnce) {
  // The positions have a gap between 2 and 5, so the show can't rely on an unbroken row.
  Answer("GC_Vow_Luck_Draw", R"({"addRewardDataList": [
    {"pos": 1, "addRewardData": {"rewardKind": 8, "rewardId": 201, "rewardCount": 1}},
    {"pos": 2, "addRewardData": {"rewardKind": 8, "rewardId": 202, "rewardCount": 1}},
    {"pos": 5, "addRewardData": {"rewardKind": 8, "rewardId": 201, "rewardCount": 1}}]})");
  EXPECT_FALSE(IsShown("okBtn"));
  Tap("HoroscopeRewardPanel");
  EXPECT_TRUE(IsShown("okBtn"));
}

TEST_F(WishDrawsTest, ANewHeroMakesAnEntranceAndTheOtherPrizesFollow) {
  // isNew is what calls for the entrance. The second prize has to wait until it is over, and okBtn
  // with it.
  Answer("GC_Vow_Luck_Draw", R"({"addRewardDataList": [
    {"heroId": 10015, "isNew": 1, "pos": 1, "addRewardData": {"rewardKind": 11, "rewardId": 10015, "rewardCount": 1}},
    {"pos": 5, "addRewardData": {"rewardKind": 8, "rewardId": 201, "rewardCount": 1}}]})");
  Pass(1);
  EXPECT_TRUE(IsShown("showHeroCtrl"));
  EXPECT_FALSE(IsShown("okBtn"));
  Pass(4);
  Frames(60);
  EXPECT_FALSE(IsShown("showHeroCtrl"));
  EXPECT_TRUE(IsShown("okBtn"));
}

TEST_F(WishDrawsTest, WhoeverSharesANewHeroEndsHisEntranceHimself) {
  Answer("GC_Vow_Luck_Draw", R"({"addRewardDataList": [
    {"heroId": 10015, "isNew": 1, "pos": 1, "addRewardData": {"rewardKind": 11, "rewardId": 10015, "rewardCount": 1}}]})");
  Pass(1);
  Tap("showHeroCtrl/shareBtn");
  Close(panels::TalkPanel);
  // Without sharing, the entrance ends by itself in about this time, as the test above shows.
  // After sharing it has to stay until it is tapped.
  Pass(6);
  EXPECT_TRUE(IsShown("showHeroCtrl"));
  Tap("showHeroCtrl");
  Pass(2);
  EXPECT_TRUE(IsShown("okBtn"));
}

TEST_F(WishDrawsTest, ARefusedDrawLeavesTheBoardOpen) {
  Serve(Serving::Refusing);
  Tap("onceBtn");
  Pass(2);
  Serve(Serving::Usual);
  Tap("onceBtn");
  Pass(2);
  Settle();
  EXPECT_TRUE(IsOpen("City/HoroscopeRewardPanel"));
  // One item has gone for two taps, so the refused draw cost nothing.
  EXPECT_EQ(Catchers(), 11);
}

TEST_F(WishDrawsTest, AnExchangedHeroStaysOnTheBoard) {
  // Looks the hero up anew on each call, so the same lambda gives the hero before and after the
  // exchange.
  const auto hero = [] { return Vow::GetRewardDataByPosition(Vow::HERO_POSITION)->rewardId; };
  const int32_t before = hero();
  Tap("exchangeBtn");
  // Nothing has been chosen yet, so the hero already on the board is offered and turned down.
  Tap("exchange");
  EXPECT_THAT(Texts(), Contains("That one is on the board already."));
  // If the list begins with the hero on the board, the second is taken, as the first would be
  // turned down again.
  Tap(before == Vow::State().heroReplaceAwardList[0]->data->rewardId ? "awardGrid/1" : "awardGrid/0");
  Tap("exchange");
  Pass(1);
  Settle();
  EXPECT_TRUE(IsOpen("City/HoroscopeSuccessPanel"));
  const int32_t chosen = hero();
  EXPECT_NE(chosen, before);
  SignInAgain();
  OpenTab();
  EXPECT_EQ(hero(), chosen);
}

TEST_F(WishDrawsTest, APausedBoardSaysThatItIsClosed) {
  Tap("recruitTab");
  // The board closes while another tab is open, so coming back to it has to check the state again.
  HoroscopeDataCenter::State().HoroscopeOpenState = 0;
  Tap("horoscopeTab");
  EXPECT_THAT(Texts(), Contains("This isn't open yet."));
}

class EarlyVisitTest : public GameTest {};  // at level 12

TEST_F(EarlyVisitTest, TheClosedBoardNamesTheLevelAtWhichItOpens) {
  Open("City/DirectionalRecruitEntranceUIpanel");
  Tap("horoscopeTab");
  EXPECT_THAT(Texts(), Contains("Opens at player level 30."));
}

}  // namespace
}  // namespace game::wish_draws
