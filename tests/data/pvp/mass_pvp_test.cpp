#include "data/pvp/mass_pvp_data.h"

#include <gmock/gmock.h>

#include "tables/rows/heroes.h"

namespace game {
namespace {

// Posts 1 to 3, which are also called 11 to 13, enter at once,
// the next three after 2 s and the last after 3 s.
// Paths 0 to 2 are the player's and 3 to 5 the enemy's; each leads from three posts.
TEST(MassPvpTest, HeroesEnterByTheirPostsAndThePlayersFirst) {
  MassPVPData battle;
  const auto enemy = battle.AddHero(false, 13, {});
  const auto late = battle.AddHero(true, 4, {});
  const auto first = battle.AddHero(true, 11, {});
  EXPECT_FALSE(battle.AddHero(true, 10, {}));
  EXPECT_FALSE(battle.AddHero(true, 20, {}));
  EXPECT_EQ(enemy->pathID, 5);
  EXPECT_EQ(late->pathID, 1);
  for (int round = 0; round < 2; ++round) {
    EXPECT_EQ(battle.CheckSpawnHero(0), first);
    EXPECT_EQ(battle.CheckSpawnHero(0), enemy);
    EXPECT_FALSE(battle.CheckSpawnHero(1.9f));
    EXPECT_EQ(battle.CheckSpawnHero(2), late);
    EXPECT_FALSE(battle.CheckSpawnHero(9));
    battle.InitData();
  }
}

TEST(MassPvpTest, OnlyTheFirstHeroOfAnIdLeaves) {
  HeroTemplateVO wizard, fox;
  wizard.heroID = 1;
  fox.heroID = 2;
  MassPVPData battle;
  for (const HeroTemplateVO* row : {&fox, &wizard, &wizard}) {
    LentTowerHero hero;
    hero.heroTemp = row;
    battle.AddHero(true, 1, hero);
  }
  battle.RemoveHero(false, 1);
  battle.RemoveHero(true, 1);
  ASSERT_EQ(battle.myHeroList.size(), 2);
  EXPECT_EQ(battle.myHeroList[0]->heroTmpl->heroID, 2);
}

}  // namespace
}  // namespace game
