/*
 * Covers the battle passes in two layers. The plain tests feed tier states and points to the rules
 * that choose marks, buttons, bars and the place where the list opens. The fixture's tests then
 * play the same rules through the panels: points, passes and gifts are bought, rewards collected
 * and activities withdrawn. A purchase may open a rebate panel on top, which CloseRebate clears
 * away before a test goes on.
 */
#include "data/activities/activity_list.h"
#include "data/items/owned.h"
#include "enums/activities.h"
#include "enums/functions.h"
#include "enums/items.h"
#include "features/battle_passes/passes.h"
#include "support/game_test.h"

namespace game::battle_passes {
namespace {

using enum Mark;
using testing::Contains;
using testing::IsSupersetOf;

TEST(BattlePassRulesTest, ATierShowsWhichRewardsCanBeHad) {
  struct Case {
    int32_t state;  // of the tier: 0 is ahead, 1 reached, 4 collected but for what the pass adds, others all
    bool owned;
    Mark free, paid;
    bool collect;
  };
  // The button of a tier depends on its state alone: 1 and 4 both collect, since in state 4 the
  // pass still has something to give.
  for (const auto& [state, way] : {std::pair(0, WayOn::Earn),
                                   {1, WayOn::Collect},
                                   {2, WayOn::GoTo},
                                   {3, WayOn::BuyPass},
                                   {4, WayOn::Collect}}) {
    EXPECT_EQ(WayOnFrom(state), way) << state;
  }
  // A third argument of 0 asks MarkOf for the free reward and 2 for a paid one. State 1 without
  // the pass gives Ready and Locked; with it, both are Ready. CanCollect does not ask about the
  // pass, so the state has to tell the whole story.
  for (const Case& test : {Case{0, true, Locked, Locked, false},
                           {1, false, Ready, Locked, true},
                           {1, true, Ready, Ready, true},
                           {4, true, Taken, Ready, true},
                           {3, false, Taken, Locked, false},
                           {2, true, Taken, Taken, false}}) {
    EXPECT_EQ(std::tuple(MarkOf(test.state, test.owned, 0), MarkOf(test.state, test.owned, 2),
                         CanCollect(test.state)),
              std::tuple(test.free, test.paid, test.collect))
        << test.state << test.owned;
  }
}

TEST(BattlePassRulesTest, ABarLeadsFromTierToTier) {
  // The bar runs from the previous tier at 40 to this one at 80, so 50 points fill (50 - 40) / (80
  // - 40) = 0.25. Points outside the stretch are held at 0 or 1, and a stretch of no length counts
  // as full instead of dividing by zero.
  EXPECT_FLOAT_EQ(WayTo(50, 80, 40), 0.25f);
  EXPECT_FLOAT_EQ(WayTo(20, 80, 40), 0);
  EXPECT_FLOAT_EQ(WayTo(200, 80, 40), 1);
  EXPECT_FLOAT_EQ(WayTo(40, 40, 40), 1);
}

TEST(BattlePassRulesTest, TheListBeginsWithWhatCanBeCollected) {
  // In {2, 4, 1, 0} the first tier to collect is at index 1. {2, 3, 0, 0} has none, and index 1 is
  // then the last tier reached. Where nothing is reached, or the list is empty, it begins at 0.
  for (const auto& [states, place] :
       {std::pair(std::vector<int32_t>{2, 4, 1, 0}, 1u), {{2, 3, 0, 0}, 1u}, {{0, 0, 0}, 0u}, {{}, 0u}})
    EXPECT_EQ(PlaceToShow(states), place);
  const std::vector<Tier> tiers = {{.id = 1}, {.id = 2, .great = true}, {.id = 3}, {.id = 4, .great = true}};
  EXPECT_EQ(GreatTierFrom(0, tiers)->id, 2);
  EXPECT_EQ(GreatTierFrom(2, tiers)->id, 4);
  // Past the last great tier the search falls back to that one, so a preview has something to show
  // as long as there is a great tier at all.
  EXPECT_EQ(GreatTierFrom(9, tiers)->id, 4);
  EXPECT_FALSE(GreatTierFrom(0, {}));
}

constexpr int32_t kHeroPass = 448, kArtifactPass = 454;  // types of activities

class BattlePassTest : public GameTest {
 protected:
  BattlePassTest() : GameTest("reveller") {}
  // What a payment opens by itself.
  void CloseRebate() {
    Settle();
    if (IsOpen("City/UIRechargeRebateOperationPanel")) Close("City/UIRechargeRebateOperationPanel");
  }
};

TEST_F(BattlePassTest, PointsAreBoughtForGems) {
  Open("City/NewBattlePass_BuyPanel");
  const int64_t gems = OwnedCount(EItemType::Diamond, 0);
  const int32_t points = PassOf(kArtifactPass).Points();
  Tap("NewBattlePass_BuyPanel/max");
  Tap("NewBattlePass_BuyPanel/confirm");
  Settle();
  // The most that can be bought here is 11 points at 2 gems each, so 22 gems go and 11 points
  // come.
  EXPECT_EQ(OwnedCount(EItemType::Diamond, 0), gems - 2 * 11);
  EXPECT_EQ(PassOf(kArtifactPass).Points(), points + 11);
}

TEST_F(BattlePassTest, ThePassIsBoughtOnce) {
  Open("City/RechargeHeroBattlePass");
  EXPECT_THAT(Texts("RechargeHeroBattlePass/best"),
              IsSupersetOf({"5", "600"}));  // tickets and gems of its great tiers
  Tap("RechargeHeroBattlePass/buy");
  CloseRebate();
  EXPECT_THAT(Texts("RechargeHeroBattlePass/buy"), Contains("The pass is yours"));
  // A new login replaces what the client has noted by itself, so ownership has to come from the
  // server.
  SignInAgain();
  EXPECT_TRUE(PassOf(kHeroPass).IsOwned());
}

TEST_F(BattlePassTest, OwnersAreOfferedAGiftOnce) {
  Open("City/RechargeArtifactBattlePass");
  Tap("RechargeArtifactBattlePass/buy");
  CloseRebate();
  Open("City/RechargeCompilationPanel", {static_cast<int32_t>(EmFunctionID::ArtifactBattlepass)});
  // Once the pass is owned, this same button leads to the gift, and after the gift is sold it says
  // that the pass is owned.
  Tap("artifactPass/buyPass");
  Tap("NewBattlePassActivityPanelItem/listGrid/0/money");
  CloseRebate();
  EXPECT_THAT(Texts("NewBattlePassActivityPanelItem"), Contains("Sold out"));
  EXPECT_THAT(Texts("artifactPass/buyPass"), Contains("The pass is yours"));
}

TEST_F(BattlePassTest, NothingLeadsToGiftsThatAreNoLongerOnSale) {
  Open("City/RechargeArtifactBattlePass");
  Tap("RechargeArtifactBattlePass/buy");
  CloseRebate();
  Open("City/RechargeCompilationPanel", {static_cast<int32_t>(EmFunctionID::ArtifactBattlepass)});
  Tap("artifactPass/buyPass");
  ASSERT_TRUE(IsOpen("City/NewBattlePassActivityPanelItem"));
  // The gift is withdrawn while its panel is open: the panel has to close by itself, and the
  // button behind it must stop offering the gift.
  ListedActivities::RemoveActivityFromList(ListedActivities::GetActivityByTYpe(ActivityType::NewEliteGift));
  Settle();
  EXPECT_FALSE(IsOpen("City/NewBattlePassActivityPanelItem"));
  EXPECT_THAT(Texts("artifactPass/buyPass"), Contains("The pass is yours"));
}

TEST_F(BattlePassTest, ThePassIsAPrivilegeWhoseSealsBuyGoods) {
  Open("City/RechargeCompilationPanel", {static_cast<int32_t>(EmFunctionID::ArtifactBattlepass)});
  EXPECT_THAT(Texts("artifactPass/preview"), Contains("At 200 points")) << "the next great tier out of sight";
  // Collecting the first free reward comes before the shop, so that there are seals to spend, and
  // its reward panel is closed to get back to the tiers.
  Tap("artifactPass/tierGrid/0/free");
  Settle();
  Close("Global/CommonRewardPanel");
  // A function and not a value, so that the count is read afresh before and after the purchase.
  const auto owned = [] { return OwnedCount(EItemType::NormalItem, 1017); };
  const int64_t seals = owned();
  ASSERT_GE(seals, 40);
  Tap("artifactPass/shop");
  Tap("NewBattlePassShopPanel/goodsGrid/7/buy");
  Tap("ShopMulBuy/confirm");
  Settle();
  EXPECT_LT(owned(), seals);
}

TEST_F(BattlePassTest, AnEndedPassLeavesThePrivilegesWithItsTab) {
  Open("City/RechargeCompilationPanel", {static_cast<int32_t>(EmFunctionID::ArtifactBattlepass)});
  ASSERT_TRUE(IsShown("artifactPass/preview"));
  ListedActivities::RemoveActivityFromList(ListedActivities::GetActivityByTYpe(ActivityType{kArtifactPass}));
  Settle();
  EXPECT_FALSE(IsShown("artifactPass/preview"));
  EXPECT_TRUE(IsShown("monthCard/buyCard"));
}

TEST_F(BattlePassTest, ATiersPointsLeadOn) {
  // One button is followed through the whole life of a tier. It collects the free reward, offers
  // the pass, collects what the pass adds and at last leads to the shop, which is Collect,
  // BuyPass, Collect and GoTo in the rules above.
  constexpr std::string_view kFirst = "artifactPass/tierGrid/0/way";
  Open("City/RechargeCompilationPanel", {static_cast<int32_t>(EmFunctionID::ArtifactBattlepass)});
  Tap(kFirst);
  Settle();
  Close("Global/CommonRewardPanel");  // what was ready
  Tap(kFirst);
  ASSERT_TRUE(IsOpen("City/RechargeArtifactBattlePass"));
  Tap("RechargeArtifactBattlePass/buy");
  CloseRebate();
  Close("City/RechargeArtifactBattlePass");
  Tap(kFirst);
  Settle();
  Close("Global/CommonRewardPanel");  // what comes with the pass
  Tap(kFirst);
  EXPECT_TRUE(IsOpen("City/NewBattlePassShopPanel"));
}

TEST_F(BattlePassTest, TheHeroesPassLeadsNowhere) {
  Open("City/RechargeCompilationPanel", {static_cast<int32_t>(EmFunctionID::BattlePass)});
  Tap("heroPass/tierGrid/0/way");
  Settle();
  Close("Global/CommonRewardPanel");
  // With its reward collected, this tier has no button left, unlike that of the artifact pass,
  // which goes on to the purchase.
  EXPECT_FALSE(IsShown("heroPass/tierGrid/0/way"));
}

TEST_F(BattlePassTest, TheWayToThePointsTellsWhyItIsClosed) {
  Open("City/RechargeCompilationPanel", {static_cast<int32_t>(EmFunctionID::LampBattlepass)});
  // Sent while the tab is already open, so the tap has to heed the latest state of the lamp.
  Answer("GC_Lamp_Open_Info", R"({"openFunction": 0})");
  Tap("lampPass/earn");
  EXPECT_THAT(Texts(), Contains("The labyrinth is being rebuilt. Come back soon."));
}

}  // namespace
}  // namespace game::battle_passes
