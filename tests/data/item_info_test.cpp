/*
 * Looks things up by kind, id and an optional extra text, and checks the name, icon, grade, star
 * and camp that come back. The fixture loads one-row tables before each test, so an expected icon
 * such as 70 can be traced to its column. The second test looks up a good thing first and then
 * missing and unknown ones, to show that no value carries over and what is logged.
 */
#include "data/items/item_info.h"

#include <gmock/gmock.h>

#include "support/log.h"
#include "support/tables.h"

namespace game {
namespace {

class ItemInfoTest : public testing::Test {
 protected:
  ItemInfoTest() {
    LoadTables({
        {"ItemTemplateVO", "itmeID,nameID,displayID,piture,trait,isGold,starLvl\n7,tonic,heals,70,3,1,2\n"},
        {"coinTemplateVO", "ID,nameID,typeID,piture,trait\n1,gold,shines,10,1\n"},
        {"HeroTemplateVO", "heroID,nameType,typeID,piture,star,campType\n5,knight,brave,50,30000,2\n"},
        {"skinTemplateVO", "skinID,icon\n9,90\n"},
        {"EquipmentTemplateVO", "equipID,nameID,icon,grade\n3,helmet,30,4\n"},
    });
  }
};

TEST_F(ItemInfoTest, KnowsThingsOfEachKindFromTheirTables) {
  struct Case {
    int32_t kind, id;
    std::string extra, name;
    int32_t icon, grade, star, camp;
  };
  // Hero 5 has icon 50 from its own row, but the extra text "9" names a skin and the icon becomes
  // 90. Star 30000 gives grade 8. The tonic reports star -1 although its row has starLvl 2.
  const Case cases[] = {
      {8, 7, "", "tonic", 70, 3, -1, 0},
      {1, 0, "", "gold", 10, 1, -1, 0},
      {11, 5, "", "knight", 50, 8, 30000, 2},
      {11, 5, "9", "knight", 90, 8, 30000, 2},
      {156, 3, "", "helmet", 30, 4, -1, 3},
      {153, 3, "2|5", "helmet", 30, 4, 5, 2},
      {18, 6, "", "activityConditionDayName", 6, 0, -1, 0},
  };
  for (const Case& c : cases) {
    const auto info = GetCommonItemInfo(c.kind, c.id, c.extra);
    ASSERT_TRUE(info.known) << c.kind;
    EXPECT_EQ(info.myName, c.name);
    EXPECT_EQ(info.iconID, c.icon) << c.name;
    EXPECT_EQ(info.grade, c.grade) << c.name;
    EXPECT_EQ(info.textStar, c.star) << c.name;
    EXPECT_EQ(info.campType, c.camp) << c.name;
  }
  EXPECT_EQ(GetCommonItemInfo(11, 5, "OneKey_30").heroLevel, 30);
  EXPECT_TRUE(GetCommonItemInfo(8, 7).isGoldEdge);
}

TEST_F(ItemInfoTest, KeepsNothingOfTheThingBefore) {
  GetCommonItemInfo(8, 7);
  LoggedLines log;
  const auto missing = GetCommonItemInfo(8, 99);
  ASSERT_TRUE(missing.known);
  EXPECT_EQ(missing.myName, "");
  EXPECT_EQ(missing.iconID, 0);
  EXPECT_EQ(log.Take().size(), 1u);
  // Kind 0 is unknown too but logs nothing: the lines taken below hold the one for kind 500 alone.
  EXPECT_FALSE(GetCommonItemInfo(0, 0).known);
  EXPECT_FALSE(GetCommonItemInfo(500, 1).known);
  EXPECT_THAT(log.Take(), testing::ElementsAre("unkown item in main proj: type = 500 id = 1"));
}

}  // namespace
}  // namespace game
