/*
 * Checks the dots that call the player to heroes with something to gain, both as rules on the data
 * and as marks on the city screen. The city's dot sums up the heroes, so it must stay until the
 * last reason, be it gear or a star, is gone. The tests therefore remove the reasons one after the
 * other and look at the dot in between.
 */
#include "data/heroes/hero_dots.h"

#include "data/equipment/equipment_data_center.h"
#include "data/heroes/hero_queries.h"
#include "protocol/equip.h"
#include "shell/game_state.h"
#include "shell/texts.h"
#include "support/game_test.h"
#include "tables/rows/heroes.h"

namespace game::heroes {
namespace {

constexpr std::string_view kCityDot = "bottomGroup/heroes/dot", kPage = "City/HeroInfoPanel";

class HeroDotsTest : public GameTest {
 protected:
  static void EnterCity() { GameStateManager::Instance().Start(SceneStart::City); }
  // The first hero with this dot; 0 if there is none.
  static int64_t HeroWith(bool HeroDots::TabDots::*dot) {
    // The dot is chosen by a pointer to a member, so one search serves gear and stars alike.
    for (const auto& hero : HeroQueries::GetAllHero()) {
      if (HeroDots::DotsOf(hero).*dot) return hero->Key();
    }
    return 0;
  }
};

TEST_F(HeroDotsTest, OneTapPutsOutTheDotEvenIfAFinerPieceWouldMakeTheHeroWeaker) {
  SignIn("veteran");  // whose bag has ornaments and an artifact, too
  int64_t left_some = 0;
  for (const auto& hero : HeroQueries::GetAllHero()) {
    if (!HeroDots::HasBetterGear(*hero)) continue;
    EquipmentDataCenter::PutOnBest(*hero);
    Settle();
    EXPECT_FALSE(HeroDots::HasBetterGear(*hero)) << TextOf(hero->heroTmpl->nameType);
    // Notes a hero for whom the message appears that a finer piece stays in the bag. The dot must
    // be out for him all the same.
    if (testing::Value(Texts(), testing::Contains(TextOf("EquipTips_FinerStays")))) left_some = hero->Key();
  }
  // Without such a hero the rest would prove nothing.
  ASSERT_NE(left_some, 0);
  // Takes the gear off again, which must bring the dot back.
  EquipCGMessage::CG_QuickUnsnatch_Equip(left_some, true);
  Settle();
  EXPECT_TRUE(HeroDots::HasBetterGear(*HeroQueries::GetHeroDataByHeroKey(left_some)));
}

TEST_F(HeroDotsTest, TheCitysDotGoesOutWithTheLastOneInTheList) {
  EnterCity();
  Settle();
  EXPECT_TRUE(IsShown(kCityDot));
  Tap("bottomGroup/heroes");
  EXPECT_TRUE(IsShown("heroListGrid/0/hasStrongArtifactOrEquip"));
  Close("City/HeroPanel");
  EXPECT_TRUE(IsShown(kCityDot));  // looking in changes nothing
  SignInAgain();
  EnterCity();
  Settle();
  EXPECT_TRUE(IsShown(kCityDot));

  // Ends when no hero with a gear dot is left and the search gives 0. The ASSERT inside is needed
  // for that end: a dot that stayed on would bring up the same hero forever.
  while (const int64_t hero = HeroWith(&HeroDots::TabDots::gear)) {
    Open(kPage, {1, hero});
    EXPECT_TRUE(IsShown("equipmentRedPoint"));
    Tap("wearBest");
    ASSERT_FALSE(IsShown("equipmentRedPoint")) << hero;
    Close(kPage);
  }
  // With the gear done, stars alone must keep the city's dot alight.
  EXPECT_NE(HeroWith(&HeroDots::TabDots::star), 0);
  EXPECT_TRUE(IsShown(kCityDot));
  for (const auto& hero : HeroQueries::GetAllHero()) {  // who is kept is no material
    // Those already locked are passed over, as only the others still have to be locked.
    if (hero->heroServerData->lockHero == 1) continue;
    Open(kPage, {0, hero->Key()});
    Tap("heroUnLockObj");
    Close(kPage);
  }
  EXPECT_FALSE(IsShown(kCityDot));
}

}  // namespace
}  // namespace game::heroes
