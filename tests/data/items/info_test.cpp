/*
 * Checks how things are described to the player: their names and icons, the rewards inside a gift,
 * the colour of a quality and the short form of a large number. The fixture's small tables feed
 * the lookups, while texts are installed only by the tests that need them. Where no text is
 * installed, a name comes back as its key, which the table test relies on.
 */
#include "data/items/item_info.h"

#include <gmock/gmock.h>

#include "data/items/item_helpers.h"
#include "data/items/quality.h"
#include "enums/items.h"
#include "shell/format_number.h"
#include "shell/texts.h"
#include "support/allocations.h"
#include "support/log.h"
#include "support/tables.h"

namespace game {
namespace {

// Kinds of things, as EItemType.
constexpr int32_t kNothing = 0, kItem = 8, kHero = 11, kUnknown = 500;

class ItemInfoTest : public testing::Test {
 protected:
  ItemInfoTest() {
    LoadTables({
        {"ItemTemplateVO", "itmeID,nameID,displayID,piture,trait,isGold,starLvl\n7,tonic,heals,70,3,1,2\n"},
        {"coinTemplateVO", "ID,nameID,typeID,piture,trait\n1,gold,shines,10,1\n"},
        {"HeroTemplateVO", "heroID,nameType,typeID,piture,star,campType\n5,knight,brave,50,30000,2\n"},
        {"giftTemplateVO", "giftID,itmeType3,number3,itmeType30,number30\n4,1,500,2,9\n"},
        {"skinTemplateVO", "skinID,icon\n9,90\n"},
        {"EquipmentTemplateVO", "equipID,nameID,icon,grade\n3,helmet,30,4\n"},
    });
  }
};

TEST_F(ItemInfoTest, KnowsThingsOfEachKindFromTheirTables) {
  using enum EItemType;
  struct Case {
    EItemType kind;
    int32_t id;
    std::string extra, name;
    int32_t icon, grade, star, camp;
  };
  // Silver is asked for with id 0 and still finds the coin row with ID 1. For equipment the extra
  // text "2|5" goes with camp 2 and star 5; without it the star is -1. An activity condition has
  // no table here: its icon is the id itself, 6.
  const Case cases[] = {
      {NormalItem, 7, "", "tonic", 70, 3, -1, 0},
      {Silver, 0, "", "gold", 10, 1, -1, 0},
      {Hero, 5, "", "knight", 50, 8, 30000, 2},
      {Hero, 5, "9", "knight", 90, 8, 30000, 2},
      {EquipmentType4, 3, "", "helmet", 30, 4, -1, 3},
      {EquipmentType1, 3, "2|5", "helmet", 30, 4, 5, 2},
      {ActivityCondition, 6, "", "activityConditionDayName", 6, 0, -1, 0},
  };
  for (const Case& c : cases) {
    const auto info = GetCommonItemInfo(static_cast<int32_t>(c.kind), c.id, c.extra);
    ASSERT_TRUE(info.known) << c.name;
    EXPECT_EQ(info.myName, c.name);
    EXPECT_EQ(info.iconID, c.icon) << c.name;
    EXPECT_EQ(info.grade, c.grade) << c.name;
    EXPECT_EQ(info.textStar, c.star) << c.name;
    EXPECT_EQ(info.campType, c.camp) << c.name;
  }
  // An extra text of the form "OneKey_30" carries a hero's level and not a skin.
  EXPECT_EQ(GetCommonItemInfo(kHero, 5, "OneKey_30").heroLevel, 30);
  EXPECT_TRUE(GetCommonItemInfo(kItem, 7).isGoldEdge);
}

TEST_F(ItemInfoTest, KeepsNothingOfTheThingBefore) {
  GetCommonItemInfo(kItem, 7);
  LoggedLines log;
  // A known kind with a missing id stays known, but has an empty name and icon 0, and logs one
  // line.
  const auto missing = GetCommonItemInfo(kItem, 99);
  ASSERT_TRUE(missing.known);
  EXPECT_EQ(missing.myName, "");
  EXPECT_EQ(missing.iconID, 0);
  EXPECT_EQ(log.Take().size(), 1u);
  EXPECT_FALSE(GetCommonItemInfo(kNothing, 0).known);
  EXPECT_FALSE(GetCommonItemInfo(kUnknown, 1).known);
  EXPECT_THAT(log.Take(), testing::ElementsAre("unkown item in main proj: type = 500 id = 1"));
}

TEST_F(ItemInfoTest, IconAndNameAreFoundWithoutAllocating) {
  Localization::Install("tonic = A tonic with a rather long name");
  // Counted after the text is installed, since only the lookup must not allocate. The text has 31
  // characters, too many for the usual small string buffer, so a copy into a std::string would
  // show up in the count.
  const auto before = Allocations();
  const std::string_view name = AppearanceOf(kItem, 7).Name();
  EXPECT_EQ(Allocations(), before);
  EXPECT_EQ(name, "A tonic with a rather long name");
  // Texts are shared, and the table test expects the bare key "tonic" as a name.
  Localization::Clear();
}

TEST_F(ItemInfoTest, GiftsSkipEmptySlotsAndTeamsAreFilledUp) {
  const auto rewards = MUtils::MakeGiftTemplateVoToRewardDataList(4);
  // Gift 4 fills slots 3 and 30 only. The gaps between them yield no rewards, and the slots keep
  // their order, so the last reward is the 9 from slot 30.
  ASSERT_EQ(rewards->size(), 2u);
  EXPECT_EQ(rewards->back()->rewardCount, 9);
  // One hero is padded to a full team of eight.
  EXPECT_EQ(MUtils::MakeUpToEightItem({MakeShared<OtherHeroBean>()}).size(), 8u);
  // Skin 0 means none and leaves the hero's own icon; skin 9 replaces it.
  EXPECT_EQ(MUtils::GetIcon(5, 0), 50);
  EXPECT_EQ(MUtils::GetIcon(5, 9), 90);
}

TEST(Qualities, HaveTheirColoursAndAPlainDefault) {
  // Qualities 3 and 0 have no colour of their own and share the default.
  for (const auto& [quality, code] : {std::pair(95, "[FF47FF]"),
                                      {45000, "[FF3768]"},
                                      {70000, "[FF7410]"},
                                      {3, "[EAE3C2]"},
                                      {0, "[EAE3C2]"}}) {
    EXPECT_EQ(MUtils::GetHeroQualityColor(quality), code) << quality;
  }
}

TEST(LargeNumbers, AreShortenedAndNeverClaimMoreThanThereIs) {
  Localization::Install("kilo = {0}K\nmillion = {0}M\nbillion = {0}B");
  // Digits are cut off and not rounded: 18,650 becomes 18.6K, and 999,999 stays at 999.9K where
  // rounding would give 1000K. Up to 9,999 the number is written out with separators, and a
  // negative one keeps its sign.
  const std::pair<int64_t, const char*> cases[] = {
      {999, "999"},        {9'999, "9,999"},    {-25'000, "-25K"}, {18'650, "18.6K"},
      {999'999, "999.9K"}, {1'500'000, "1.5M"}, {0, "0"},          {12'900'000'000, "12.9B"}};
  for (const auto& [number, text] : cases) EXPECT_EQ(MUtils::FormatNumber(number), text);
  Localization::Clear();
}

}  // namespace
}  // namespace game
