#include "data/heroes/hero_dots.h"

#include "data/equipment/equipment_data_center.h"
#include "data/heroes/hero_queries.h"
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
    for (const auto& hero : HeroQueries::GetAllHero()) {
      if (HeroDots::DotsOf(hero).*dot) return hero->Key();
    }
    return 0;
  }
};

TEST_F(HeroDotsTest, OneTapWearsAllThatADotTellsOfUnlessThatMadeTheHeroWeaker) {
  SignIn("veteran");  // whose bag has ornaments and an artifact, too
  int dressed = 0, finer_stays = 0;
  for (const auto& hero : HeroQueries::GetAllHero()) {
    if (!HeroDots::HasBetterGear(*hero)) continue;
    EquipmentDataCenter::PutOnBest(*hero);
    Settle();
    if (HeroDots::HasBetterGear(*hero)) {
      EXPECT_THAT(Texts(), testing::Contains(TextOf("EquipTips_FinerStays")))
          << TextOf(hero->heroTmpl->nameType);
      ++finer_stays;
    }
    ++dressed;
  }
  EXPECT_GT(dressed, finer_stays);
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

  while (const int64_t hero = HeroWith(&HeroDots::TabDots::gear)) {
    Open(kPage, {1, hero});
    EXPECT_TRUE(IsShown("equipmentRedPoint"));
    Tap("wearBest");
    ASSERT_FALSE(IsShown("equipmentRedPoint")) << hero;
    Close(kPage);
  }
  EXPECT_NE(HeroWith(&HeroDots::TabDots::star), 0);
  EXPECT_TRUE(IsShown(kCityDot));
  for (const auto& hero : HeroQueries::GetAllHero()) {  // who is kept is no material
    if (hero->heroServerData->lockHero == 1) continue;
    Open(kPage, {0, hero->Key()});
    Tap("heroUnLockObj");
    Close(kPage);
  }
  EXPECT_FALSE(IsShown(kCityDot));
}

}  // namespace
}  // namespace game::heroes
