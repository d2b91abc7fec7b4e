/*
 * Checks which souls are offered, in what order they can be compounded and which positions could
 * wear a better one. Own and Wear send the server's lists of owned and worn souls; the tests then
 * pass the stored souls to the sorting rules or ask GodBeastDataCenter directly. Ids carry both
 * kind and level, so 23 and 25 are two levels of the same kind.
 */
#include <gmock/gmock.h>

#include "data/beasts/soul_rules.h"
#include "data/dots/dots.h"
#include "engine/format.h"
#include "support/stores.h"
#include "support/tables.h"

namespace game::beasts {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// The id of a soul is its kind and its level.
class BeastSoulsTest : public testing::Test, protected Stores {
 protected:
  BeastSoulsTest() {
    std::string rows = "ID,flagMold,flagLv,priority,buyItemCount\n";
    // The last digit is the level, with 0 standing for 10: 45 is kind 4 at level 5, and 70 is kind
    // 7 at level 10.
    for (const auto& [id, priority] : {std::pair(23, 5), {25, 5}, {26, 5}, {45, 1}, {62, 3}, {70, 9}})
      rows += Format("{0},{1},{2},{3},{4}\n", id, id / 10, id % 10 == 0 ? 10 : id % 10, priority, 20);
    LoadTables({{"FlagTemplateVO", rows}});
  }
  void Own(std::vector<std::pair<int32_t, int32_t>> counts) {
    Receive<GC_Get_FlagList_Msg>([&](auto& answer) {
      answer.flagList = MakeShared<List<Shared<Flag>>>();
      for (const auto& [id, count] : counts) {
        Flag& soul = *answer.flagList->emplace_back(MakeShared<Flag>());
        soul.id = id;
        soul.count = count;
        soul.statusType = 1;
      }
    });
  }
  // A 0 stands for a place where nothing is worn.
  void Wear(int32_t first, int32_t second) {
    Receive<GC_Update_PetList_Msg>([&](auto& answer) {
      answer.pet = MakeShared<Pet>();
      answer.pet->flagid1 = first;
      answer.pet->flagid2 = second;
    });
  }
  static std::vector<int32_t> Ids(const SoulList& souls) {
    std::vector<int32_t> ids;
    for (const auto& soul : souls) ids.push_back(soul->Id());
    return ids;
  }
};

TEST_F(BeastSoulsTest, TheBestOfEachKindIsOfferedAfterTheOneThatIsWorn) {
  Own({{23, 1}, {25, 1}, {45, 1}, {62, 1}});
  EXPECT_THAT(Ids(SoulsToChoose(GodBeastDataCenter::Souls(), 25)), ElementsAre(25, 45, 62));
  // After the worn soul the higher level comes first, and the smaller priority settles a tie: 45
  // before 25, then 62. With 25 worn, 23 is left out as a lower level of the same kind.
  EXPECT_THAT(Ids(SoulsToChoose(GodBeastDataCenter::Souls(), 23)), ElementsAre(23, 45, 25, 62));
  EXPECT_THAT(Ids(SoulsToChoose(GodBeastDataCenter::Souls(), 0)), ElementsAre(45, 25, 62));
}

TEST_F(BeastSoulsTest, WhatCanRiseIsOrderedByUse) {
  Own({{25, 4}, {45, 1}, {62, 3}, {70, 9}, {23, 1}});
  Wear(23, 0);
  const SoulList souls = SoulsToCompound(GodBeastDataCenter::Souls());
  // The worn 23 leads although it has one copy. Then come 62 and 25 with enough copies, and 45
  // with too few. Soul 70 is at level 10 and is missing from the list.
  EXPECT_THAT(Ids(souls), ElementsAre(23, 62, 25, 45));
  // Three copies make the next level, so one copy lacks two at 20 each, which is 40.
  EXPECT_EQ(PriceOfMissing(*souls[0]), 40);
  EXPECT_EQ(PriceOfMissing(*souls[2]), 0);
  // The copies are used up in threes. From 4 or 7 one is left, so 25 stays on show; 3 and 6 leave
  // none, and a single copy also moves on to 26.
  const std::pair<int32_t, int32_t> shown[] = {{1, 26}, {3, 26}, {4, 25}, {6, 26}, {7, 25}};
  for (const auto& [count, next] : shown) {
    souls[2]->svrData->count = count;
    EXPECT_EQ(NextShown(*souls[2]), next) << count;
  }
}

TEST_F(BeastSoulsTest, PositionsKnowWhatTheyWearAndWhatWouldBeBetter) {
  Own({{23, 1}, {26, 3}, {45, 1}});
  // Nothing is worn yet, so all five positions could take a soul.
  EXPECT_THAT(GodBeastDataCenter::HigherSoulsToEquip(), ElementsAre(1, 2, 3, 4, 5));
  Wear(26, 45);
  EXPECT_TRUE(GodBeastDataCenter::IsBeastSoulEquiped(26));
  EXPECT_FALSE(GodBeastDataCenter::IsBeastSoulEquiped(23));
  // Both owned kinds are worn at their best level, so the empty positions are offered nothing
  // either.
  EXPECT_THAT(GodBeastDataCenter::HigherSoulsToEquip(), IsEmpty());
  EXPECT_TRUE(GodBeastDataCenter::IsAnyEquipedSoulTypeCouldCompound());
  Wear(23, 45);
  // Soul 26 improves the first position, which wears 23 of the same kind. It is not offered to the
  // empty ones.
  EXPECT_THAT(GodBeastDataCenter::HigherSoulsToEquip(), ElementsAre(1));
  LogOut();
  EXPECT_FALSE(GodBeastDataCenter::IsBeastSoulEquiped(45));
}

}  // namespace
}  // namespace game::beasts
