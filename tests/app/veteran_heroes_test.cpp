/*
 * Signs in as the "veteran" player and checks the data stores through their queries. One test
 * saves a new formation and signs in again to see that it holds, the other compares the fight
 * power before and after a chat line is sent.
 */
#include <gmock/gmock.h>

#include "data/formation/common_formation.h"
#include "data/heroes/hero_fragments.h"
#include "data/heroes/hero_materials.h"
#include "data/heroes/hero_queries.h"
#include "data/resonance/resonance_crystal.h"
#include "data/role/role_data_center.h"
#include "panels/TalkPanel.h"
#include "support/game_test.h"

namespace game {
namespace {

struct VeteranHeroesTest : GameTest {
  VeteranHeroesTest() : GameTest("veteran") {}
};

TEST_F(VeteranHeroesTest, ALoginFillsTheStoresAndASavedTeamOutlivesIt) {
  using F = CommonFormation;
  // Stops the test when it fails, because back() on an empty list of heroes further down would be
  // undefined.
  ASSERT_GT(HeroQueries::GetHeroDataCount(), 8);
  EXPECT_FALSE(HeroFragments::GetCanComposeDebrisData().empty());
  EXPECT_FALSE(HeroMaterialControl::GetMaterialPackList().empty());
  EXPECT_TRUE(ResonanceCrystalDataCenter::JudgeBaselineHeroNumIsReached());
  EXPECT_GT(F::GetFormationPower(F::BattleFormationTag), 0);

  const F::Keys team{HeroQueries::GetAllHero().back()->Key(), F::kEmptySlot};
  F::SaveFormation(F::BattleFormationTag, team);
  Pass(1);
  SignInAgain();
  EXPECT_EQ(F::GetFormation(F::BattleFormationTag), team);
}

TEST_F(VeteranHeroesTest, TalkingTakesNothingOffTheTeam) {
  // A copy by value, taken before the panel opens, so the last line compares it with the store as
  // it is then.
  const int64_t power = RoleDataCenter::Info().fightpower;
  Open(panels::TalkPanel);
  Type("inputWords", "Good evening!");
  Tap("send");
  Pass(1);
  EXPECT_EQ(RoleDataCenter::Info().fightpower, power);
}

}  // namespace
}  // namespace game
