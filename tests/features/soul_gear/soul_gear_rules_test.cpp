/*
 * Tests the rules for strengthening and selling stones on small tables written out below, without
 * any screen. Make turns a short description into the record that a server would send and then
 * into the client's data, which the rules take. The rows of the tables and the expected numbers
 * belong together, so changing a row shifts the results of several tests.
 */
#include <gmock/gmock.h>

#include "features/soul_gear/sale_rules.h"
#include "features/soul_gear/strengthen_rules.h"
#include "support/tables.h"

namespace game::soul_gear {
namespace {

// Id and value. The values of 1 and 2 are points, those of 25 and 26 hundredths of a percent.
using Attributes = std::vector<std::array<int32_t, 2>>;

// Each pair becomes one attribute in the given order, all with the same type.
Shared<List<Shared<AddAtt>>> Made(const Attributes& attributes) {
  const auto list = MakeShared<List<Shared<AddAtt>>>();
  for (const auto& [id, value] : attributes) {
    const auto& attribute = list->emplace_back(MakeShared<AddAtt>());
    std::tie(attribute->attid, attribute->atttype, attribute->attvalue) = std::tuple(id, 2, value);
  }
  return list;
}

class SoulGearRules : public testing::Test {
 protected:
  // Stone 1 is of set 3 for place 2, stone 2 of set 12 for place 6, and stone 9 only gives experience.
  SoulGearRules() {
    // The level limit is 6, and new attributes come at levels 3 and 6. Levels 3, 4 and 5 need 50,
    // 60 and 70 experience to the next one. There is no row for level 6, which the tests at the
    // limit rely on.
    LoadTables({{"constantTemplateVO", "id,yuhunLevelLimit,yuhunUnlockPro\n1,6,3|6\n"},
                {"SecStoneConfigureTemplateVO",
                 "id,position,typeID,starLv,wareHouseId\n1,2,3,5,1\n2,6,12,6,1\n9,0,99,3,9\n"},
                {"SecStoneLvlTemplateVO",
                 "ID,wareHouseId,starLv,lv,currentLvlUpExp,provideExp\n"
                 "3,1,5,3,50,100\n4,1,5,4,60,140\n5,1,5,5,70,188\n"},
                {"SecStoneSaleTemplateVO", "id,saleNum\n32507,70\n32512,120\n126600,600\n"}});
  }
  enum Lock : int32_t { kLocked = 1, kFree };
  // The defaults describe stone 1 at level 0, unlocked and without attributes, so a test names
  // only what matters to it.
  struct Stone {
    int32_t code = 1, level = 0, experience = 0;
    Attributes main = {}, others = {};
    Lock lock = kFree;
    int64_t key = 1;
  };
  static Shared<YuHunData> Make(const Stone& stone) {
    const auto record = MakeShared<YuhunInfoBean>();
    // Both tuples are matched by position, so their order must stay the same.
    std::tie(record->yuhunCode, record->yuhunLv, record->yuhunExp, record->isLock, record->yuhunKey) =
        std::tuple(stone.code, stone.level, stone.experience, stone.lock, stone.key);
    record->mainAddAtt = Made(stone.main);
    record->assistantAddAtt = Made(stone.others);
    return MakeYuHunData(record);
  }
};

TEST_F(SoulGearRules, AnExactFillIsTheNextLevelAndTheLimitEndsIt) {
  // From level 3 with 10 of 50, a gain of 40 fills the level exactly and gives level 4 with 0. A
  // gain of 101 uses 40 and 60 and leaves 1 at level 5. At 170 the limit is reached, and the
  // stone's own 10 is kept however much more is gained. The last gain does not fit in 32 bits.
  const struct {
    int64_t gained;
    Growth growth;
  } cases[] = {{0, {3, 10}},  {39, {3, 49}},  {40, {4, 0}},
               {101, {5, 1}}, {170, {6, 10}}, {9'000'000'000, {6, 10}}};
  const auto stone = Make({.level = 3, .experience = 10});
  for (const auto& [gained, growth] : cases) EXPECT_EQ(GrowthOf(*stone, gained), growth) << gained;
  // A level brings an attribute if it lies above the old level and up to the new one: 2 to 3 meets
  // level 3, while 3 to 5 meets neither 3 nor 6.
  EXPECT_TRUE(BringsAttribute(2, 3));
  EXPECT_FALSE(BringsAttribute(3, 5));
  EXPECT_TRUE(BringsAttribute(3, 6));
}

// Level 3 gives 100 and level 4 gives 140, so the 40 between them is shared out over the 50
// experience needed. With 10 that is 8 more, with 49 it is 39.2, cut to 39. Level 5 has no
// following row and gives its plain 188, and level 6 has no row at all and gives 0.
TEST_F(SoulGearRules, AStoneThatIsFedPassesOnItsWayToTheNextLevelToo) {
  for (const auto& [level, experience, gained] :
       {std::tuple{3, 0, 100}, {3, 10, 108}, {3, 49, 139}, {5, 9, 188}, {6, 0, 0}})
    EXPECT_EQ(ExperienceFrom(*Make({.level = level, .experience = experience})), gained) << level;
}

TEST_F(SoulGearRules, ExperienceStonesAreFedFirstThenTheWeakest) {
  // Given in the reverse of the expected order. Stone 9 comes first, and stone 2 with six stars
  // comes last although its level is 0, so stars weigh more than the level 2 of the stone with key
  // 3.
  const YuHunList fed = InFeedingOrder({Make({.code = 2, .key = 4}), Make({.code = 1, .level = 2, .key = 3}),
                                        Make({.code = 1, .key = 2}), Make({.code = 9, .key = 1})});
  std::vector<int64_t> keys;
  for (const auto& gear : fed) keys.push_back(gear->Key());
  EXPECT_THAT(keys, testing::ElementsAre(1, 2, 3, 4));
}

TEST_F(SoulGearRules, AnAttributeThatIsNewHasNoOldValue) {
  // Attributes are matched by id, the main one first. The 300 that stays the same is shown as 3%
  // and has not risen, while id 26 is missing before and so starts from 0%.
  const auto changes = ChangesOf(*Make({.main = {{1, 30}}, .others = {{25, 300}, {2, 8}}}),
                                 *Make({.main = {{1, 36}}, .others = {{25, 300}, {2, 9}, {26, 150}}}));
  std::vector<std::tuple<std::string, std::string, bool, bool>> lines;
  for (const auto& change : changes)
    lines.emplace_back(change.before, change.after, change.is_new, change.has_risen);
  EXPECT_THAT(lines,
              testing::ElementsAre(std::tuple("30", "36", false, true), std::tuple("3%", "3%", false, false),
                                   std::tuple("8", "9", false, true), std::tuple("0%", "1.5%", true, true)));
}

TEST_F(SoulGearRules, AFilterTakesWhatPassesAllItsParts) {
  const Stone plain = {.main = {{1, 30}}, .others = {{2, 1}, {25, 1}}};
  // Within one part a single match is enough, as with the main attributes 3 and 1, but all parts
  // that are set have to agree. The set only narrows another part and takes nothing by itself.
  // Locked stones are left out even if their stars fit.
  const struct {
    const char* what;
    SaleFilter filter;
    Stone stone;
    bool taken;
  } cases[] = {{"a set alone is no filter", {.set = 3}, plain, false},
               {"a position", {.positions = {2}}, plain, true},
               {"another position", {.positions = {1, 3}}, plain, false},
               {"another set", {.positions = {2}, .set = 4}, plain, false},
               {"stars", {.stars = {5}}, plain, true},
               {"locked", {.stars = {5}}, {.lock = kLocked}, false},
               {"no attribute counts as one", {.assistant_counts = {1}}, {}, true},
               {"two are not one or three", {.assistant_counts = {1, 3}}, plain, false},
               {"main attribute", {.main = {3, 1}}, plain, true},
               {"wanted", {.wanted = {25}}, plain, true},
               {"wanted but with an unwanted one", {.wanted = {25}, .unwanted = {2}}, plain, false},
               {"unwanted alone", {.unwanted = {3}}, plain, true}};
  for (const auto& each : cases) EXPECT_EQ(each.filter.Takes(*Make(each.stone)), each.taken) << each.what;
}

// Set, place, stars and level: 3, 2, 5 and 07.
TEST_F(SoulGearRules, ThePriceIsFoundByTheDigitsOfTheStone) {
  // The digits make up the id 32507, and level 12 makes it 32512. Stone 2 at level 0 gives 126600:
  // set 12, place 6, stars 6 and 00. Stone 1 at level 0 would be 32500, which has no row, and so
  // its value is 0.
  EXPECT_EQ(SaleValue(*Make({.code = 1, .level = 7})), 70);
  EXPECT_EQ(SaleValue(*Make({.code = 1, .level = 12})), 120);
  EXPECT_EQ(SaleValue(*Make({.code = 2})), 600);
  EXPECT_EQ(SaleValue(*Make({.code = 1})), 0);
}

TEST_F(SoulGearRules, ASummaryEndsWhereItsLineDoes) {
  const std::string twenty(20, 'a'), ten(10, 'b');
  // The first two parts with their separator show 20 + 3 + 10 = 33 characters. The third would
  // make it 46 and is replaced by dots. Only a part with a colour gets tags around it.
  EXPECT_EQ(SummaryOf({{twenty, palette::kGain}, {ten}, {ten}}),
            "[35692C]" + twenty + "[-] | " + ten + "...");
}

}  // namespace
}  // namespace game::soul_gear
