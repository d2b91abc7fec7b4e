/*
 * Checks how a tree's table row becomes a shuffled deck of diamond drops and how the gold caught
 * turns into the final payout.
 */
#include "data/money_tree/money_tree_data_center.h"
#include "support/events_test.h"

namespace game {
namespace {

using testing::UnorderedElementsAre;

using MoneyTreeTest = EventsTest;

TEST_F(MoneyTreeTest, TheMoneyTreeDealsItsDeckAndRoundsHalvesToEven) {
  using Tree = MoneyTreeDataCenter;
  LoadTables({{"MoneyTreeTemplateVO",
               "ID,freeTimes,paytimes,dropmax,dropDiamond1,dropNum1,dropNum2,dropDiamond3,dropNum3\n"
               "2,5000,10000,70,10,1,4,50,2\n"}});
  Receive<GC_Show_GoldTree_Msg>([](auto& answer) {
    answer.treeLv = 2;
    answer.isTreasureBowl = 2;  // the pot is not bought
  });
  // The deck has 1 + 2 drops; the 4 in dropNum2 does not count, as it has no diamond amount.
  EXPECT_EQ(std::pair(Tree::State().totalDropCount, Tree::State().isBuyPot), std::pair(3, false));
  std::vector<int32_t> dealt(3);
  std::ranges::generate(dealt, Tree::GetCurDropDiamondNum);
  EXPECT_THAT(dealt, UnorderedElementsAre(10, 50, 50));
  EXPECT_EQ(Tree::GetCurDropDiamondNum(), 0);
  // The rates are parts of 10000: 5 gives 2.5 and 7 gives 3.5, rounded to 2 and 4. At the paid
  // rate 99 stays 99 and is cut to dropmax.
  for (const auto& [caught, paid, gold] : {std::tuple(5, false, 2), {7, false, 4}, {99, true, 70}}) {
    Tree::SetCurReceiveGold(caught);
    Tree::State().isDouble = paid;
    EXPECT_EQ(Tree::GetPlayOverGoldNum(), gold);
  }
  Tree::State().treeLv = 0;
  EXPECT_EQ(Tree::GetPlayOverGoldNum(), 0);
}

}  // namespace
}  // namespace game
