#include "data/items/owned.h"
#include "features/battle_passes/passes.h"
#include "support/game_test.h"

namespace game::battle_passes {
namespace {

using enum Mark;
using testing::Contains;

TEST(BattlePassRulesTest, ATierShowsWhichRewardsCanBeHad) {
  struct Case {
    int32_t state;
    bool owned;
    Mark free, paid;
    bool collect;
  };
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
  EXPECT_FLOAT_EQ(WayToNext(50, 40, 80), 0.25f);
  EXPECT_FLOAT_EQ(WayToNext(20, 40, 80), 0);
  EXPECT_FLOAT_EQ(WayToNext(200, 40, 80), 1);
  EXPECT_FLOAT_EQ(WayToNext(40, 40, 40), 0);
}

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
  Tap("NewBattlePass_BuyPanel/max");
  Tap("NewBattlePass_BuyPanel/confirm");
  Settle();
  EXPECT_EQ(OwnedCount(EItemType::Diamond, 0), gems - 22);
  EXPECT_EQ(PassOf(454).Points(), 11);
}

TEST_F(BattlePassTest, ThePassIsBoughtOnce) {
  Open("City/RechargeHeroBattlePass");
  Tap("RechargeHeroBattlePass/buy");
  CloseRebate();
  EXPECT_THAT(Texts("RechargeHeroBattlePass/buy"), Contains("The pass is yours"));
  SignInAgain();
  EXPECT_TRUE(PassOf(448).IsOwned());
}

}  // namespace
}  // namespace game::battle_passes
