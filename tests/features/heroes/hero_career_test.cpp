/*
 * Follows one recruit through a whole career: hired, beaten in a wave, trained, given a star and
 * gear, and sent into the same wave again to win. Each helper of the fixture plays one stage with
 * taps alone and leaves the screen where the next stage begins, so their order cannot be changed.
 * The key of the recruit ties the stages together, since the hero's id changes with the star.
 */
#include "data/campaign/battle_field_data_center.h"
#include "data/equipment/equipment_data_center.h"
#include "data/formation/common_formation.h"
#include "data/heroes/hero_queries.h"
#include "features/formation/team_cells.h"
#include "support/fight_test.h"

namespace game::heroes {
namespace {

class HeroCareerTest : public FightTest {
 protected:
  static constexpr int32_t kWave = 10209, kSylvie = 10034;

  HeroCareerTest() : FightTest("trainer") {}

  // Running out of cells throws.
  void TapCell(std::string_view grid, const std::function<bool(UISuperGridItemCtrl&)>& is_meant) {
    // The predicate gets the cell itself and not its data, because the two grids used here hold
    // different types.
    for (int i = 0;; ++i) {
      const std::string cell = Join(grid, "/", i);
      if (is_meant(*Find(cell).GetComponent<UISuperGridItemCtrl>())) return Tap(cell + "/portrait");
    }
  }
  void RecruitTen() {
    Tap("SceneUIPanelCity/playhouse/house");
    Tap("advanceRecruit/tenBtn");
    Tap("OKBtn");
    // Waits up to 60 times half a second for the end of the show, and taps each hero away who
    // holds it up.
    for (int i = 0; i < 60 && !IsShown("okBtn"); ++i) {
      Pass(0.5);
      Settle();
      if (IsShown("clickToSkipTip")) Tap("showHeroCtrl");
    }
    Tap("okBtn");
    Tap("RecruitUIpanel/closeButton");
  }
  void GoToTheWave() {
    Tap("campaign");
    Frames(15);
    Tap("enterBattleBtn");
  }
  void ComeHome() {
    Tap("refightBtn");
    FinishLoading();
    Frames(15);
    Tap("closeButton");
  }
  void LevelAndAdvanceToTheCap() {
    // Levels stop at each advance until it is made. Two rounds of holding and advancing open the
    // way, and a third hold after the loop reaches the last cap.
    for (int advances = 0; advances < 2; ++advances) {
      Hold("lvupBtnObj", 8);
      Tap("HeroEvolutionPanel/sureBtn");
      Pass(1.3);  // in which the opened skill is shown
      Tap("HeroAdvanceSuccessPanel/continue");
    }
    Hold("lvupBtnObj", 8);
  }
  void StarUp() {  // which takes one hero as the first material, and two as the second
    Tap("maxLvUpStarBtn");
    // Slot 0 gets one tap and slot 1 two, as the inner loop runs up to the slot's own number.
    for (const int slot : {0, 1}) {
      Tap(Join("material", slot));
      for (int i = 0; i <= slot; ++i) Tap(Join("heroSuperGrid/listGrid/", i, "/portrait"));
      Tap("sureBtnObj");
    }
    Tap("upStarBtnObj");
    // The star-up runs in two timed steps, and the answers due after each are handled before the
    // next tap.
    for (const double wait : {1.2, 1.1}) {
      Pass(wait);
      Settle();
    }
    Tap("HeightStarModelShowPanel/showHeroCtrl");
    Tap("HeroUpgradeSuccessPanel/continue");
  }
};

TEST_F(HeroCareerTest, ARecruitLosesAWaveIsTrainedAndWinsIt) {
  GameStateManager::Instance().Start(SceneStart::City);
  FinishLoading();
  const int32_t owned = HeroQueries::GetHeroDataCount();
  RecruitTen();
  ASSERT_EQ(HeroQueries::GetHeroDataCount(), owned + 10);

  GoToTheWave();
  TapCell("downFormationGrid", [](UISuperGridItemCtrl& cell) {
    return cell.Data<formation::HeroChoice>()->hero->heroTmpl->heroID == kSylvie;
  });
  ConfirmTeam();
  const auto team = CommonFormation::GetFormation(CommonFormation::BattleFormationTag);
  // Keeps the key of the recruit who stands at place 1, by which the same hero is found in the
  // list and after the new sign-in.
  const int64_t key = team[1];
  PlayFight();
  ASSERT_TRUE(IsShown("losePanel")) << testing::PrintToString(Texts());
  ComeHome();

  Tap("bottomGroup/heroes");
  TapCell("heroListGrid/listGrid",
          [key](UISuperGridItemCtrl& cell) { return cell.Data<HeroData>()->Key() == key; });
  LevelAndAdvanceToTheCap();
  StarUp();
  Tap("gearTab");
  Tap("wearBest");
  Tap("HeroInfoPanel/closeButton");
  Tap("HeroPanel/closeButton");

  GoToTheWave();
  ConfirmTeam();
  PlayFight();
  EXPECT_TRUE(IsShown("winPanel"));
  // The team lists keys, so it is still equal although its member has another id by now.
  EXPECT_EQ(CommonFormation::GetFormation(CommonFormation::BattleFormationTag), team);

  SignInAgain();
  const HeroAttributeBean& hero = *HeroQueries::GetHeroDataByKey(key)->heroServerData;
  // The id of the next star is one higher: 10034 becomes 10035.
  constexpr int32_t kWithAStarMore = kSylvie + 1, kCap = 60, kAdvances = 2;
  EXPECT_EQ(std::tuple(hero.heroId, hero.lv, hero.stepLv), std::tuple(kWithAStarMore, kCap, kAdvances));
  EXPECT_THAT(EquipmentDataCenter::GetEquipmentsByHero(key), testing::SizeIs(2));
  EXPECT_GT(BattleFieldDataCenter::StarsOf(kWave), 0);
}

}  // namespace
}  // namespace game::heroes
