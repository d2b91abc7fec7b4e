/*
 * Walks through the crystal panel as a player would and checks that what is placed in a slot takes
 * on a lent level and keeps its own beside it. The tests tap widgets, or call the operate message
 * directly, then compare texts and data centres. Sent hands over the messages gathered so far,
 * which is why Visit calls it once to drop those of opening the panel. Slots, gems and glass carry
 * over from tap to tap, so the order within a test matters.
 */
#include "data/formation/common_formation.h"
#include "data/heroes/hero_dots.h"
#include "data/heroes/hero_queries.h"
#include "data/items/owned.h"
#include "data/resonance/artifact_crystal.h"
#include "data/resonance/resonance_crystal.h"
#include "data/role/role_data_center.h"
#include "enums/items.h"
#include "support/game_test.h"

namespace game::resonance {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

constexpr std::string_view kCrystal = "City/ResonanceCrystalPanel";

class CrystalTest : public GameTest {
 protected:
  CrystalTest() : GameTest("veteran") {}

  static const HeroAttributeBean& Hero(int64_t key) {
    return *HeroQueries::GetHeroDataByKey(key)->heroServerData;
  }
  // Positions count from 1 and the children of the grid from 0, so slot 4 is child 3.
  void TapSlot(int position) { Tap(Join("resonanceHeroGo/slotSupergrid/listGrid/", position - 1)); }
  void Visit() {
    Open(kCrystal);
    Sent();
  }
};

TEST_F(CrystalTest, AHeroRisesInItsSlotAndReturnsToItsOwnLevel) {
  Visit();
  TapSlot(1);
  Tap("byLevel");
  Tap("confirm");
  EXPECT_THAT(Sent(), IsEmpty());  // nobody is chosen
  Tap("grid/listGrid/0/portrait");
  Tap("camp5");
  Tap("camp5");  // which lists all camps again
  Tap("confirm");
  EXPECT_THAT(Texts(), Contains(HasSubstr("from level 90 to level 95")));
  Tap("OKBtn");
  const int64_t key = ResonanceCrystalDataCenter::State().AllSlotDataList[0]->GetHeroKey();
  EXPECT_EQ(Hero(key).lv, 95);  // the lowest of the five
  EXPECT_EQ(Hero(key).originalLv, 90);

  // Both the slot and the lent level must survive a new sign-in.
  SignInAgain();
  EXPECT_TRUE(ResonanceCrystalDataCenter::JudgeHeroInTheSlot(key));
  EXPECT_EQ(Hero(key).lv, 95);
  Open("City/HeroInfoPanel", {0, key});
  Tap("lvupBtnObj");
  EXPECT_THAT(Texts(), Contains("This hero draws its level from the crystal."));
  EXPECT_EQ(Hero(key).lv, 95);
  Visit();
  // A hero who leaves the slot falls back to level 90, so one who defends a fort is let go only
  // after a warning.
  CommonFormation::SaveFormation(CommonFormation::CrossAllianceDefenceFormationTag_3, std::vector{key});
  Tap("resonanceHeroGo/slotSupergrid/listGrid/0/face");
  Tap("ResonanceCrystalPopup/confirm");
  EXPECT_THAT(Texts(), Contains(HasSubstr("defends one of your alliance forts")));
  Tap("OKBtn");
  EXPECT_EQ(Hero(key).lv, 90);
  // The emptied slot cools for a day, and the clock has already begun to run.
  EXPECT_THAT(Texts("resonanceHeroGo/slotSupergrid/listGrid/0"), Contains(HasSubstr("23:59")));
}

TEST_F(CrystalTest, AHeroBeyondItsCapIsSaidToDrawItsLevelFromTheCrystal) {
  constexpr int64_t kBao = 5013;  // whose cap is level 80
  CrystalCGMessage::CG_Crystal_Hero_Operate(1, 0, 1, kBao, true);
  Settle();
  Open("City/HeroInfoPanel", {0, kBao});
  EXPECT_THAT(Texts("levelUpArea"), Contains("This hero draws its level from the crystal."));
}

TEST_F(CrystalTest, ALentLevelLightsNoDotForAnAdvance) {
  constexpr int64_t kBao = 5013;
  CommonFormation::SaveFormation(CommonFormation::BattleFormationTag, std::vector{kBao});
  const auto hero = HeroQueries::GetHeroDataByKey(kBao);
  int32_t level = 1;
  // Writes a level into the hero and asks for the dot, which finds the level that calls for an
  // advance without naming it. The last call writes that same level over the lent one, so only the
  // place in the crystal can be what puts the dot out.
  const auto can_advance = [&] {
    hero->heroServerData->lv = level;
    return HeroDots::DotsOf(hero).level;
  };
  while (level < 80 && !can_advance()) ++level;
  ASSERT_TRUE(can_advance());
  CrystalCGMessage::CG_Crystal_Hero_Operate(1, 0, 1, kBao, true);
  Settle();
  EXPECT_FALSE(can_advance());
}

TEST_F(CrystalTest, SlotsAreBoughtInTheirOrderAndCooledForGems) {
  Visit();
  // Slot 4 is the next to be bought; until then slot 5 is refused and shows no price.
  TapSlot(5);
  EXPECT_THAT(Texts(), Contains("Unlock the slot before this one first."));
  const int64_t gems = RoleDataCenter::Resources().diamond;
  EXPECT_THAT(Texts("resonanceHeroGo/slotSupergrid/listGrid/3"), ElementsAre("400"));
  EXPECT_THAT(Texts("resonanceHeroGo/slotSupergrid/listGrid/4"), IsEmpty());
  TapSlot(4);
  Tap("OKBtn");
  // Slot 2 is open but cooling, so the same two taps pay 100 gems to end that.
  TapSlot(2);
  Tap("OKBtn");
  EXPECT_EQ(RoleDataCenter::Resources().diamond, gems - 400 - 100);
  EXPECT_EQ(ResonanceCrystalDataCenter::State().UnlockSlotNum, 4);
  EXPECT_FALSE(ResonanceCrystalDataCenter::State().AllSlotDataList[1]->SlotInTheCooling());
}

TEST_F(CrystalTest, GemsOpenASlotForWhoeverLacksTheGlass) {
  constexpr int32_t kGlass = 1022;
  Visit();
  const int64_t gems = RoleDataCenter::Resources().diamond;
  for (const int slot : {4, 5, 6}) {  // for 400 gems, 1 glass of 2, and 2 that are missing
    TapSlot(slot);
    Tap("OKBtn");
  }
  EXPECT_EQ(ResonanceCrystalDataCenter::State().UnlockSlotNum, 6);
  EXPECT_EQ(OwnedCount(EItemType::NormalItem, kGlass), 1);
  // The 600 gems open slot 6 alone; slot 5 took one glass, and the other is left over.
  EXPECT_EQ(RoleDataCenter::Resources().diamond, gems - 400 - 600);
}

TEST_F(CrystalTest, AHeroWhoIsLostWhileThePlayerConfirmsIsNotSent) {
  Visit();
  TapSlot(1);
  Tap("grid/listGrid/0/portrait");
  Tap("confirm");
  const int64_t key = ResonanceCrystalDataCenter::State().SelectHeroKey;
  // The hero is lost while the question is still open, so the choice made before has to be checked
  // again when OKBtn is tapped.
  Answer("GC_HeroDecomposeList", Join(R"({"heroDecomposeList": [{"key": )", key, "}]}"));
  Tap("OKBtn");
  EXPECT_THAT(Sent(), IsEmpty());
}

TEST_F(CrystalTest, ArtifactsResonateToo) {
  Visit();
  Tap("artifactTab");
  EXPECT_THAT(Sent(), ElementsAre("CG_Show_Artifact_Info"));
  Tap("resonanceArtifactGo/slotSupergrid/listGrid/0");
  Tap("grid/listGrid/0/iconCtrl");
  Tap("confirm");
  Tap("OKBtn");
  const auto slot = ArtifactResonanceCrystalDataCenter::State().AllSlotDataArtifactList[0];
  ASSERT_TRUE(slot->GetArtifactData());
  // Level 18 is lent and 7 is the artifact's own, kept beside it as originalLv is for a hero.
  EXPECT_EQ(slot->GetArtifactData()->GetArtifactStrengLevel(), 18);
  EXPECT_EQ(slot->GetArtifactData()->GetArtifactStrengSourceLevel(), 7);
}

}  // namespace
}  // namespace game::resonance
