/*
 * Tests the arithmetic and the decisions behind the equipment screens without opening any of them:
 * the step of a held button, the camp wheel, the mark of scraps, the price of a level, the state
 * of refining and the lines of a piece's details. Rows come from the game's tables, or are filled
 * in by hand where the exact numbers matter. Each test stands alone and shares no state with the
 * others.
 */
#include "data/items/item_info.h"
#include "enums/items.h"
#include "features/equipment/detail.h"
#include "features/equipment/forge.h"
#include "features/equipment/workshop.h"
#include "support/game_test.h"

namespace game::equipment {
namespace {

using testing::ElementsAre;

class EquipmentRulesTest : public GameTest {};

TEST_F(EquipmentRulesTest, HoldingAddsMoreAndMore) {
  // The first bound is inclusive: three seconds still give 1, and just beyond them the step is 4.
  const std::pair<double, int64_t> cases[] = {{0.5, 1}, {3, 1}, {3.1, 4}, {6.1, 9}, {600, 1000}};
  for (const auto& [seconds, units] : cases) EXPECT_EQ(HeldStep(seconds), units) << seconds;
}

TEST_F(EquipmentRulesTest, TheWheelRestsOnTheDrawnCamp) {
  for (int target = 0; target < CampWheel::kSectors; ++target) {
    CampWheel wheel;
    ASSERT_TRUE(wheel.Start(target));
    int frames = 0;
    // Steps of a thirtieth of a second; 300 of them are ten seconds, so a wheel that does not stop
    // ends the loop instead of hanging the test.
    for (; wheel.IsSpinning() && frames < 300; ++frames) wheel.Step(1.f / 30);
    EXPECT_EQ(wheel.Sector(), target);
    EXPECT_GT(frames, 60);  // it slows down for two seconds
  }
  CampWheel wheel;
  // A target below zero or beyond the given sectors is refused, and so is 4 of 5, although it lies
  // within its own count.
  for (const auto& [target, sectors] : {std::pair(-1, 4), std::pair(3, 2), std::pair(4, 5)})
    EXPECT_FALSE(wheel.Start(target, sectors));
}

TEST_F(EquipmentRulesTest, OnlyScrapsAreMarkedAsSuch) {
  for (const EquipTemplateVO& row : EquipTemplateVODataCenter::All()) {
    const ItemAppearance piece = AppearanceOf(EItemType::EquipmentAndDebris, row.equipID);
    EXPECT_EQ(piece.isHeroFragment(), row.fragment == 1) << row.equipID;
  }
}

TEST_F(EquipmentRulesTest, AnEnhancementIsPricedByPartGradeAndLevel) {
  constexpr int32_t kLowestGrade = 1;
  constexpr int32_t kFirstPart = 1, kSecondPart = 2, kTreasure = 5, kUnknownPart = 7;
  EXPECT_EQ(GoldForLevel(1, kLowestGrade, kFirstPart), 95);
  EXPECT_EQ(GoldForLevel(2, kLowestGrade, kSecondPart), 90);
  EXPECT_EQ(GoldForLevel(1, kLowestGrade, kTreasure), 95);
  // A part or a level without a price gives 0, so a caller cannot read 0 as a valid price.
  EXPECT_EQ(GoldForLevel(1, kLowestGrade, kUnknownPart), 0);
  EXPECT_EQ(GoldForLevel(9999, kLowestGrade, kFirstPart), 0);
}

TEST_F(EquipmentRulesTest, TheRefinedValuesDecideWhatComesNext) {
  using View = RefineState::View;
  // The saved values stand in kept, the roll that waits beside them in changes. Half is measured
  // on the sum: the limits add up to 950, so 100 + 50 + 325 = 475 is not yet more than half, and
  // 476 is. A roll that only gains forbids another one, while a roll with a loss in it does not.
  // At grade 1 the limits are 120, 60, 900 and 60, so values that were full at grade 0 can be
  // refined again.
  struct Case {
    std::array<int32_t, 4> kept, changes;
    int32_t grade;
    View view;
    bool half, gain, reroll;
  };
  // The limits of this piece are 100, 50, 750 and 50, and a fifth more at grade 1.
  const Case cases[] = {{{0, 0, 0, 0}, {}, 0, View::Refine, false, false, true},
                        {{100, 50, 325, 0}, {}, 0, View::Refine, false, false, true},  // exactly half
                        {{100, 50, 326, 0}, {5, 0, 0, 0}, 0, View::Refine, true, true, false},
                        {{10, 50, 0, 0}, {-5, 0, 9, 0}, 0, View::Refine, false, true, true},
                        {{100, 50, 750, 50}, {}, 0, View::Promote, true, false, true},
                        {{100, 50, 750, 50}, {}, 1, View::Refine, true, false, true},
                        {{200, 100, 1500, 100}, {}, 5, View::Full, true, false, true}};
  constexpr int32_t kSovereignWeapon = 1005, kUnrefinable = 1001;
  const auto row = EquipTemplateVODataCenter::GetTemplateVO(kSovereignWeapon, true);
  for (const Case& each : cases) {
    EquipRefineInfo info;
    EquipFinishSuccinct& kept = *info.equipFinishSuccinct;
    EquipCurSuccinct& rolled = *info.equipCurSuccinct;
    // A tuple made by tie cannot take an array directly everywhere, so tuple_cat turns the array
    // into a tuple first.
    std::tie(kept.curValue1, kept.curValue2, kept.curValue3, kept.curValue4) = std::tuple_cat(each.kept);
    std::tie(rolled.value1, rolled.value2, rolled.value3, rolled.value4) = std::tuple_cat(each.changes);
    kept.grade = each.grade;
    const RefineState state = RefineState::Of(*row, info);
    EXPECT_EQ(std::tuple(state.Shown(), state.IsHalfFull(), state.HasGain(), state.CanReroll()),
              std::tuple(each.view, each.half, each.gain, each.reroll))
        << &each - cases;
  }
  EXPECT_TRUE(RefineState::Of(*EquipTemplateVODataCenter::GetTemplateVO(kUnrefinable, true), {}).IsEmpty());
}

TEST_F(EquipmentRulesTest, TalentsRaiseWhatAPieceGives) {
  EquipTemplateVO row = {};
  row.attack = 100;
  row.hp = 25;
  EXPECT_THAT(DetailLines(row, {}), ElementsAre(DetailLine{1, "+100"}, DetailLine{3, "+25"}));
  // By attribute: a tenth more attack (1) and then 7; armour (2) of its own; health (3) by half; and a
  // fortieth of an attribute that is a share itself (7).
  const TalentBonuses talents = {
      .percent = {{1, {kAsPercent, 1000}}, {3, {kAsPercent, 5000}}, {7, {kAsPercent, 250}}},
      .addition = {{1, {kAsNumber, 7}}, {2, {kAsNumber, 12}}}};
  // Attack is 100 * 1.1 + 7 = 117, health 25 * 1.5 = 37.5, shown as 38. The piece's own attributes
  // come first; those that talents alone give follow.
  EXPECT_THAT(DetailLines(row, talents),
              ElementsAre(DetailLine{1, "+117", true}, DetailLine{3, "+38", true}, DetailLine{2, "+12", true},
                          DetailLine{7, "+2.5%", true}));
  // 105 * 1.1 + 7 is 122.5 and goes down to 122, while 37.5 went up to 38: halves go to the even
  // neighbour.
  row.attack = 105;  // 122.5, which is an even half
  EXPECT_THAT(DetailLines(row, talents), testing::Contains(DetailLine{1, "+122", true}));
}

}  // namespace
}  // namespace game::equipment
