/*
 * Feeds server answers into the pantheon, pet and beast soul stores and checks what these then
 * report: attribute totals, power, skills, owned counts and lit dots. The fixture loads a few
 * table rows and the role first, since the expected numbers follow from those rows. Tests send
 * statues with Show or an update message and parts with PartInBag, then read the static data
 * centers. A dot is read only after FlushDots has followed the message that changes it.
 */
#include <gmock/gmock.h>

#include "data/beasts/god_beast_data_center.h"
#include "data/dots/dots.h"
#include "data/items/owned.h"
#include "data/pantheon/pantheon_data_center.h"
#include "data/pets/pet_data_center.h"
#include "enums/items.h"
#include "enums/red_points.h"
#include "protocol/pet.h"
#include "protocol/role.h"
#include "support/stores.h"
#include "support/tables.h"

namespace game {
namespace {

using testing::ElementsAre;

struct PantheonTest : testing::Test, Stores {
  using Center = PantheonDataCenter;
  PantheonTest() {
    // Level rows join part code and level: 1101 and 1102 are part 11 at levels 1 and 2, and
    // without a 1103 level 2 is its last. Raising part 11 costs 50 and part 12 costs 999, so the
    // dot tests can afford only the first. Part 12 has no star row and gets no bonus.
    LoadTables({{"statueTemplateVO",
                 "id,statuePartsId,statuePartsPlace,lvLimit,extraSkillKey,extraLv\n1,\"11,12\",\"1,2\",5,\"a,"
                 "b\",\"1,3\"\n"},
                {"statuePartsTemplateVO",
                 "id,lvLimit,extraVocation,extraAtt,extraLv\n11,2,0,1|2|7|0,2\n12,2,34,2|2|9|0,0\n"},
                {"statuePartsLvTemplateVO",
                 "id,nextType1,num1,pro1,value1,show1,pro2,value2,show2\n"
                 "1101,1,50,1,101,0,77,5,0\n1102,1,50,1,200,0,77,6,0\n1201,1,999,1,10,0,1,1250,1\n"},
                {"statuePartsStarTemplateVO",
                 "id,baseValue,stage1,value1,stage2,value2,stage3,stage4,stage5,stage6,stage7\n"
                 "1101,4000,10,1000,20,3000,99,99,99,99,99\n"},
                {"FlagTemplateVO", "ID,flagMold,flagLv\n5,1,1\n"}});
    LoadRole();
  }
  static Shared<StatueInfoNData> Statue(int32_t level, bool enabled,
                                        std::vector<std::pair<int32_t, int32_t>> parts) {
    const auto statue = MakeShared<StatueInfoNData>();
    statue->statueId = 1;
    statue->statueLv = level;
    statue->isEnable = enabled;
    statue->statuePower = 500;
    statue->partInfoList = MakeShared<List<Shared<PartInfoNData>>>();
    for (const auto& [code, lv] : parts) {
      auto& part = *statue->partInfoList->emplace_back(MakeShared<PartInfoNData>());
      part.partCode = code;
      part.partLv = lv;
      part.partStar = 1;
      // A plan of 10 just reaches stage1, so value1 counts on top of baseValue; value2 would need
      // 20.
      part.starPlan = 10;
      part.partPower = 30;
    }
    return statue;
  }
  static constexpr int32_t kOwn = 0, kOfAnotherPlayer = 1;
  void Show(int32_t whose, Shared<StatueInfoNData> statue) {
    Receive<GC_Show_Pantheon_Info_Msg>([&](auto& answer) {
      answer.type = whose;
      answer.statueInfoList = ListOf({statue});
    });
  }
  void PartInBag(int32_t count) {
    const auto part = MakeShared<PartNData>();
    part->partKey = 7;
    part->partCode = 12;
    part->count = count;
    part->statusType = count > 0 ? 0 : 1;  // 1: removed
    Receive<GC_Show_Part_Info_Msg>([&](auto& answer) { answer.partList = ListOf({part}); });
    FlushDots();
  }
};

TEST_F(PantheonTest, PartsAddUpByPropertyAndDisplayWithTheirStarBonus) {
  // The stars of part 11 add half to its values (40%, and 10% for a step): 7 is 5 and its half. 161 is 101,
  // its half, and the 10 of part 12.
  Show(kOwn, Statue(1, false, {{11, 1}, {12, 1}}));
  std::vector<std::string> lines;
  for (const AttrBlock& block : Center::TotalAttribute())
    lines.push_back(Join(block.propertyType, ' ', block.ToDisplay()[1]));
  // Property 1 takes two lines, because show2 of row 1201 makes 1250 read as 12.5%, which cannot
  // be added to the flat 161.
  EXPECT_THAT(lines, ElementsAre("77 7", "1 161", "1 12.5%"));
  EXPECT_EQ(Center::GetStatue(1)->GetPartBaseAttr(11)[0].nextLvValue, 300);
  EXPECT_EQ(Center::TotalFight(), 60) << "that of the parts, until the statue is whole";
  EXPECT_THAT(Center::GetStatue(1)->wholeSkillEffs(), ElementsAre("###a", "###b"));

  Show(kOwn, Statue(1, true, {{11, 2}, {12, 1}}));
  EXPECT_EQ(Center::TotalAttribute()[1].propertyValue, 300 + 7 + 10) << "with the extra of level 2";
  EXPECT_EQ(Center::GetStatue(1)->GetPartBaseAttr(11)[0].nextLvValue, -1);
  EXPECT_EQ(Center::TotalFight(), 500);
  // extraLv asks for statue levels 1 and 3, so at level 1 only the first key takes effect.
  EXPECT_THAT(Center::TotalSkillEffect(), ElementsAre("a"));
  EXPECT_EQ(Center::GetStatue(1)->CanLevelUp(), GrowthCheck::PartsTooLow);
}

TEST_F(PantheonTest, NothingIsLostOfTheShareThatStarsAdd) {
  Show(kOwn, Statue(1, false, {{11, 2}}));
  constexpr int32_t kShare = 1950;  // of 200
  // The share is out of 10000: 200 * 1950 / 10000 is exactly 39. A result a hair too low, once
  // cut, would read 238.
  EXPECT_EQ(Center::GetPartUpstarSuccessAttrData(1, 11, 2, 0, kShare)[0].nextLvValue, 239);
}

TEST_F(PantheonTest, APartInTheBagLightsTheDotUntilItIsGone) {
  Show(kOwn, Statue(0, false, {{11, 1}}));
  PartInBag(3);
  EXPECT_TRUE(IsDotLit(EmRedPointType::PantheonRedPoint));
  EXPECT_EQ(OwnedCount(EItemType::StatuePart, 12), 3);
  EXPECT_EQ(Center::GetPackPartsDatas().back().identifier, 3);
  PartInBag(0);
  EXPECT_FALSE(IsDotLit(EmRedPointType::PantheonRedPoint));
}

TEST_F(PantheonTest, PlacingThePartPutsTheDotOut) {
  Show(kOwn, Statue(0, false, {{11, 1}}));
  PartInBag(3);
  // The three spares stay in the bag; the dot goes out because the statue now holds part 12.
  Receive<GC_Update_Statue_Info_Msg>([](auto& answer) {
    answer.statueInfoList = Statue(0, false, {{11, 1}, {12, 1}});
  });
  FlushDots();
  EXPECT_FALSE(IsDotLit(EmRedPointType::PantheonRedPoint));
}

TEST_F(PantheonTest, TheDotFollowsThePurse) {
  Show(kOwn, Statue(0, false, {{11, 1}}));
  // 50 is exactly the cost in row 1101, so the limit is inclusive, and the second 50 checks that
  // the dot can return.
  for (const int64_t gold : {50, 49, 50}) {
    Receive<GC_Update_RoleRes_Msg>([=](auto& answer) { answer.roleResBean->gold = gold; });
    FlushDots();
    EXPECT_EQ(IsDotLit(EmRedPointType::PantheonRedPoint), gold == 50);
  }
}

TEST_F(PantheonTest, AnUpdateWhileInspectingAnotherPlayerGoesToTheOwnStatue) {
  Show(kOwn, Statue(1, true, {}));
  Show(kOfAnotherPlayer, Statue(4, true, {}));
  Receive<GC_Update_Statue_Info_Msg>([](auto& answer) { answer.statueInfoList = Statue(2, true, {}); });
  // The update went to the own statue, but the center still reads the inspected player until
  // crtPDT is switched back.
  EXPECT_EQ(Center::GetStatue(1)->servStatueData()->statueLv, 4);
  Center::State().crtPDT = PantheonDataType::PDT_Self;
  EXPECT_EQ(Center::GetStatue(1)->servStatueData()->statueLv, 2);
}

TEST_F(PantheonTest, FeedingsAddUpAndKeepThePowerWhenTheyReportNone) {
  Receive<GC_Pet_Up_Msg>([](auto& answer) {
    answer.wishNum = 10;
    answer.fight = 70;
  });
  // With no fight set the answer carries 0, which must not replace 70. The slider runs from the
  // earlier sum, 10, to 10 + 5.
  Receive<GC_Pet_Up_Msg>([](auto& answer) { answer.wishNum = 5; });
  const auto& pet = PetDataCenter::State();
  EXPECT_EQ(std::tuple(pet.sliderStartWishValue, pet.openWishValue, pet.powerAfter), std::tuple(10, 15, 70));
}

TEST_F(PantheonTest, BeastSoulsFollowTheirChanges) {
  enum Status { Removed, Added, Counted, Unknown };
  // The rows run in order on one store. A count for soul 5 before it is added is ignored, soul 6
  // has no table row, Counted replaces 4 by 2 instead of adding, Unknown changes nothing, and
  // Removed drops the soul whatever its count.
  const struct {
    int32_t id;
    Status status;
    int32_t count, owned;
  } changes[] = {{5, Counted, 4, 0}, {6, Added, 4, 0},   {5, Added, 4, 4},
                 {5, Counted, 2, 2}, {5, Unknown, 8, 2}, {5, Removed, 1, 0}};
  for (const auto& [id, status, count, owned] : changes) {
    const auto soul = MakeShared<Flag>();
    soul->id = id;
    soul->statusType = status;
    soul->count = count;
    Receive<GC_Update_FlagList_Msg>([&](auto& answer) { answer.flagList = ListOf({soul}); });
    FlushDots();
    EXPECT_EQ(OwnedCount(EItemType::flag, id), owned) << id << " " << status;
    EXPECT_EQ(IsDotLit(EmRedPointType::GodBeastHigherSoulToEquip), owned > 0);
  }
}

}  // namespace
}  // namespace game
