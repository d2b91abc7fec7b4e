/*
 * Checks the calculations behind ornament growth, choice of materials, refining, attribute texts
 * and chip sets. The rules read the tables loaded by the fixture, and some also read the owned
 * pieces, which the tests supply as list messages. A new list replaces the previous one, so each
 * call starts from a known stock.
 */
#include "data/ornaments/ornament_rules.h"

#include <gmock/gmock.h>

#include "data/ornaments/ornament_data_center.h"
#include "support/stores.h"
#include "support/tables.h"
#include "tables/rows/ornaments.h"

namespace game::ornaments {
namespace {

using testing::ElementsAre;

class OrnamentRulesTest : public testing::Test, protected Stores {
 protected:
  OrnamentRulesTest() {
    LoadTables(
        {{"OrnamentsTemplateVO",
          "ornamentsID,grade,equipType,stack,attack,attackUp,hp,hpUp,crit,critUp,block,exp\n"
          "1,1,5,3,10,2,0,0,0,150,300,20\n2,2,6,2,0,0,0,0,0,0,0,40\n3,3,5,0,0,0,0,0,0,0,0,90\n"
          "7,3,7,0,0,0,0,0,0,0,0,500\n101,1,5,0,0,0,0,0,0,0,0,0\n102,1,5,0,0,0,0,0,0,0,0,0\n"
          "103,1,5,0,0,0,0,0,0,0,0,0\n"},
         {"OrnamentsUpTemplateVO",
          "ID,grade,lv,exp,totalExp,LimitLv\n1,1,3,40,90,5\n2,1,4,50,140,8\n3,1,5,80,220,10\n4,1,6,90,310,"
          "20\n"},
         {"OrnamentsRefineTemplateVO", "id,ornamentsid,lv,attackUp2,hpUp2\n1,2,1,150,0\n2,2,2,300,50\n"},
         {"RefineTemplateVO",
          "ID,grade,refineLv,LimitLv\n1,2,1,30\n2,2,2,34\n3,2,3,40\n4,3,1,30\n5,3,2,31\n6,3,3,32\n"},
         {"constantTemplateVO",
          "id,time,frameRate,chance,upperLimit,refiningLimit,bluerefiningLimit\n1,1000,30,10000,5,3,2\n"}});
  }

  // The key is taken from the size after the record was added, so the first piece gets 1 and the
  // tests can name pieces by position.
  void Own(std::vector<std::array<int32_t, 3>> pieces) {  // id, level, wearer; the keys count from 1
    Receive<GC_Get_OrnamentsInfo_List_Msg>([&](auto& answer) {
      answer.updateOrnamentsList = MakeShared<List<Shared<OrnamentsInfo>>>();
      for (const auto& [id, level, hero] : pieces) {
        auto& record = *answer.updateOrnamentsList->emplace_back(MakeShared<OrnamentsInfo>());
        record.key = static_cast<int64_t>(answer.updateOrnamentsList->size());
        record.itemId = id;
        record.lv = level;
        record.heroKey = hero;
      }
    });
  }
  static const OrnamentsTemplateVO& Row(int32_t id) {
    return *OrnamentsTemplateVODataCenter::GetTemplateVO(id, true);
  }
};

// The cost of leaving a level stands in the next row: 50 from 3 to 4, then 80, then 90. So 10 +
// 100 = 110 reaches 4, and 130 reaches 5 exactly. The needed amount stays that of the starting
// level, and is 0 at the last one.
TEST_F(OrnamentRulesTest, ExperienceLeadsThroughTheLevels) {
  const struct {
    int32_t level, experience;
    int64_t gained;
    int32_t reached;
    int64_t shown;
    // Caps the level, not the experience: with 4 here, 900 gained still shows as 900. Stored
    // experience of 850 shows as 80 of 80 while nothing is gained, and as 860 once 10 are added.
    int32_t needed, reachable = 9;
  } cases[] = {{3, 10, 0, 3, 10, 50},      {3, 10, 39, 3, 49, 50},    {3, 10, 100, 4, 110, 50},
               {3, 10, 120, 5, 130, 50},   {3, 0, 900, 6, 900, 50},   {6, 5, 900, 6, 905, 0},
               {3, 0, 900, 4, 900, 50, 4}, {4, 850, 0, 4, 80, 80, 4}, {4, 850, 0, 4, 80, 80, 6},
               {4, 850, 10, 6, 860, 80, 6}};
  for (const auto& each : cases) {
    OrnamentsInfo ornament;
    ornament.lv = each.level;
    ornament.exp = each.experience;
    const Growth growth = GrowthAfter(ornament, 1, each.gained, each.reachable);
    EXPECT_EQ(std::tuple(growth.level, growth.experience, growth.needed),
              std::tuple(each.reached, each.shown, each.needed))
        << each.level << " +" << each.gained;
  }
  // Role level 9 meets the limit of 8 but not that of 10, hence 4. At 99 each row would fit, but
  // upperLimit stops at 5; at 1 none fits, which gives 0.
  EXPECT_EQ(ReachableLevel(1, 9), 4);
  EXPECT_EQ(ReachableLevel(1, 99), 5);
  EXPECT_EQ(ReachableLevel(1, 1), 0);
}

TEST_F(OrnamentRulesTest, PlainSpareOrnamentsAreChosenAfterExperience) {
  // 4 and 7 only give experience; 3 is too rare, and somebody wears 5.
  Own({{1, 0, 0}, {2, 0, 0}, {3, 0, 0}, {7, 0, 0}, {1, 0, 77}, {1, 3, 0}, {7, 0, 0}, {2, 0, 0}, {2, 0, 0}});
  std::vector<int64_t> keys;
  for (const auto& each : MaterialsFor(9)) keys.push_back(each->Key());
  // Equal pieces may come in either order. Five keys come back: the level 3 piece 6 takes the last
  // place and its level 0 twin, key 1, is left out.
  EXPECT_THAT(keys, ElementsAre(testing::AnyOf(4, 7), testing::AnyOf(4, 7), testing::AnyOf(2, 8),
                                testing::AnyOf(2, 8), 6));
}

// Grade 2 ends at bluerefiningLimit 2 and grade 3 at refiningLimit 3, which is why two refinings
// are the end for one and not for the other. A needed role level of 0 means that the role does not
// hold the next step back.
TEST_F(OrnamentRulesTest, RefiningWaitsForTheRoleAndEndsAtTheCap) {
  const struct {
    int32_t grade, refined, role, unlocked, needed_role, step;
  } cases[] = {{2, 0, 30, 1, 0, 1}, {2, 1, 30, 1, 34, 2}, {2, 0, 20, 0, 30, 1},
               {2, 2, 50, 3, 0, 0}, {3, 2, 50, 3, 0, 3},  {3, 3, 50, 3, 0, 0}};
  for (const auto& each : cases) {
    const Refining refining = RefiningOf(each.grade, each.refined, each.role);
    EXPECT_EQ(std::tuple(refining.unlocked, refining.role_level, refining.step ? refining.step->refineLv : 0),
              std::tuple(each.unlocked, each.needed_role, each.step))
        << each.grade << " " << each.refined << " " << each.role;
  }
  Own({{2, 0, 0}, {2, 0, 0}, {2, 1, 0}, {2, 0, 77}});
  // For key 1 only key 2 counts, since key 3 has a level and key 4 is worn. Key 3 may use both 1
  // and 2, as its own level does not matter.
  EXPECT_EQ(SpareCopies(*OrnamentDataCenter::GetOrnamentByKey(1)), 1);
  EXPECT_EQ(SpareCopies(*OrnamentDataCenter::GetOrnamentByKey(3)), 2);
}

TEST_F(OrnamentRulesTest, AttributesShowWhatTheyGain) {
  // Attack is 10 + 2 * 2 = 14 and gains 3 * 2 = 6. Rates are in hundredths of a percent, so 2 *
  // 150 shows as 3%. Block has no growth and gets an empty gain, and attributes with neither value
  // nor growth are left out.
  EXPECT_THAT(ValuesAt(Row(1), 2, 3), ElementsAre(AttributeText{"propertyName1", "14", "+6"},
                                                  AttributeText{"propertyName4", "3%", "+4.5%"},
                                                  AttributeText{"propertyName8", "3%", ""}));
  // Health is listed at 0% because the next step raises it. From the last step there is nothing
  // further to gain, so the second text is empty.
  EXPECT_THAT(RefiningFrom(Row(2), 1), ElementsAre(AttributeText{"propertyName1", "1.5%", "3%"},
                                                   AttributeText{"propertyName3", "0%", "0.5%"}));
  EXPECT_THAT(RefiningFrom(Row(2), 2), ElementsAre(AttributeText{"propertyName1", "3%", ""},
                                                   AttributeText{"propertyName3", "0.5%", ""}));
}

TEST_F(OrnamentRulesTest, TheScarcestPieceLimitsTheSets) {
  const auto own = [&](std::vector<int32_t> counts) {
    Receive<GC_Get_OrnamentsChipInfo_List_Msg>([&](auto& answer) {
      answer.updateOrnamentsChipList = MakeShared<List<Shared<OrnamentsChipInfo>>>();
      for (const int32_t count : counts) {
        auto& stack = *answer.updateOrnamentsChipList->emplace_back(MakeShared<OrnamentsChipInfo>());
        // Counts from 101, the first piece of ornament 1, which needs three different ones.
        stack.code = 100 + static_cast<int32_t>(answer.updateOrnamentsChipList->size());
        stack.key = stack.code;
        stack.count = count;
      }
    });
    return CompleteSets(Row(1));
  };
  EXPECT_EQ(own({2, 5, 3}), 2);
  // The missing third piece counts as zero, so no set is complete however many there are of the
  // others.
  EXPECT_EQ(own({2, 5}), 0);
  // The pairs sit on both sides of the limits: 3000 is still low and 5000 still general.
  for (const auto& [chance, key] : {std::pair(3000, "Low_probability"),
                                    {3001, "General_probability"},
                                    {5000, "General_probability"},
                                    {5001, "High_probability"}})
    EXPECT_EQ(ChanceKey(chance), key);
}

}  // namespace
}  // namespace game::ornaments
