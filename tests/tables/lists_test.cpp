/*
 * Checks the lists of tables and panels, and the methods that gather a row's numbered columns into
 * lists. The rows are built in place, so these need no load: columns that are not named stay at
 * zero, and that decides which groups drop out.
 */
#include <gtest/gtest.h>

#include <map>

#include "panels.h"
#include "tables/rows/base.h"
#include "tables/rows/equipment.h"
#include "tables/rows/items.h"
#include "tables/rows/privileges.h"

namespace game {
namespace {

TEST(TableListsTest, HoldEveryTable) {
  EXPECT_GE(AllTables().size(), 602);  // some are our own
  EXPECT_EQ(FindTable("ItemTemplateVO"), &ItemTemplateVO::table);
  EXPECT_EQ(FindTable("itemTemplateVO"), nullptr);
  std::map<ColumnType, int> constants;
  for (const Column& column : constantTemplateVO::table.Columns()) ++constants[column.type];
  EXPECT_EQ(constants, (std::map<ColumnType, int>{
                           {ColumnType::Int, 543}, {ColumnType::Long, 61}, {ColumnType::Text, 53}}));
  EXPECT_GE(AllPanels().size(), 648);  // some screens have ids of our own
}

TEST(TableListsTest, GiveNumberedColumnsAsOneList) {
  giftTemplateVO gift{.itmeType1 = 8, .itmeID1 = 1001, .number1 = 5, .itmeType3 = 2, .number3 = 100};
  const auto rewards = gift.rewards();
  ASSERT_EQ(rewards.size(), 2);
  EXPECT_EQ(rewards[0], (Reward{8, 1001, 5}));
  EXPECT_EQ(rewards[1], (Reward{2, 0, 100}));
  // The list checks its index: two rewards were filled in, so index 2 throws.
  EXPECT_THROW(rewards[2], GameError);
}

TEST(TableListsTest, GroupsHoldWhatTheirReadersNeed) {
  const EquipMoneyTemplateVO prices{.weaponsGrade = 1, .armorGrade = 4, .theLevel3 = 7, .money3 = 900};
  // The third level takes the armor's grade 4, not the weapons' grade 1.
  EXPECT_EQ(prices.levels()[2].grade, 4);
  const EquipTemplateVO piece{.nType2 = 8, .itemId2 = 104, .num2 = 3, .Npro2 = 2500};
  // Nothing is set in the first group, so the second moves up to index 0.
  EXPECT_EQ(piece.returns()[0].Npro, 2500);
  // A step is left out only when it has neither a goal nor diamonds.
  const GrowthFundTemplateVO fund{.receiveLv1 = 10, .profit2 = 1, .goldIngot3 = 50};
  EXPECT_EQ(fund.steps().size(), 2);
}

}  // namespace
}  // namespace game
