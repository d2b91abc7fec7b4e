/*
 * Checks that a deadly blow leaves the hero with id 100001 at 1 hit point and the next id at 0.
 */
#include "battle/sim/mechanics/fixture.h"

namespace game::battle {
namespace {

TEST_F(MechanicsTest, OnlyTheTutorialsHeroNeverFalls) {
  constexpr int32_t kTutorialsHero = 100001;
  for (const int32_t id : {kTutorialsHero, kTutorialsHero + 1}) {
    Begin();
    hero->actorInfo.myId = id;
    Kill(*hero);
    EXPECT_EQ(hero->actorInfo.curHp, id == kTutorialsHero ? 1 : 0);
  }
}

}  // namespace
}  // namespace game::battle
