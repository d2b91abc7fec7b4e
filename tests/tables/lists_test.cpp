#include <gtest/gtest.h>

#include <map>

#include "panels.h"
#include "tables/rows/constants.h"
#include "tables/rows/items.h"

namespace game {
namespace {

TEST(TableListsTest, HoldEveryTable) {
  EXPECT_EQ(AllTables().size(), 602);
  EXPECT_EQ(FindTable("ItemTemplateVO"), &ItemTemplateVO::table);
  EXPECT_EQ(FindTable("itemTemplateVO"), nullptr);
  std::map<ColumnType, int> constants;
  for (const Column& column : constantTemplateVO::table.Columns()) ++constants[column.type];
  EXPECT_EQ(constants, (std::map<ColumnType, int>{
                           {ColumnType::Int, 543}, {ColumnType::Long, 61}, {ColumnType::Text, 53}}));
  EXPECT_EQ(std::size(kAllPanels), 648);
}

TEST(TableListsTest, GiveNumberedColumnsAsOneList) {
  giftTemplateVO gift{.itmeType1 = 8, .itmeID1 = 1001, .number1 = 5, .itmeType3 = 2, .number3 = 100};
  const auto rewards = gift.rewards();
  ASSERT_EQ(rewards.size(), 2);
  EXPECT_EQ(rewards[0], (Reward{8, 1001, 5}));
  EXPECT_EQ(rewards[1], (Reward{2, 0, 100}));
  EXPECT_THROW(rewards[2], GameError);
}

}  // namespace
}  // namespace game
