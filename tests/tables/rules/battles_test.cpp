/*
 * Checks how the health of elite monsters scales with power, and how a row for an elite wave
 * overrides the values of the normal one.
 */
#include "tables/rules/battles.h"

#include <gmock/gmock.h>

#include "support/tables.h"
#include "tables/rows/waves.h"

namespace game {
namespace {

using testing::ElementsAre;

TEST(BattleRulesTest, ScaleMonstersByPower) {
  LoadTables({{"BattleDifficultyTemplateVO",
               "ID,battleNum,difficultyNum,weakenNum\n1,\"1000,2000\",\"80,120\",0.5\n2,\"2000,3000\",\"200,"
               "300\",1\n3,\"1\",,1\n"}});
  // Power 1500 is halfway from 1000 to 2000, so halfway from 80 to 120, and 100 times the
  // weakenNum of 0.5 gives 50. Outside the ranges the nearest end holds.
  for (const auto& [power, percent] :
       {std::pair{1500, 50}, {1001, 40}, {2000, 60}, {2001, 200}, {10, 40}, {99999, 300}}) {
    EXPECT_EQ(EliteHpPercent(power), percent) << power;
  }
  LoadTables({{"BattleDifficultyTemplateVO", "ID,battleNum\n0,\"0,10\"\n"}});
  EXPECT_EQ(EliteHpPercent(5), 100);
}

TEST(BattleRulesTest, GiveEliteWavesTheirOwnValues) {
  LoadTables(
      {{"BattleEliteCopyTemplateVO", "ID,waveID,manaCap,heroCountLimit\n1,10101,50,4\n2,10101,60,5\n"}});
  const BattleNormalSetVO wave{.waveID = 10101, .heroCountLimit = 8, .manaCap = 9, .time = 30};
  const BattleNormalSetVO own = EliteWave(wave);
  // The first of two rows for a wave counts; time, which the row lacks, stays.
  EXPECT_EQ(own.manaCap, 50);
  EXPECT_EQ(own.heroCountLimit, 4);
  EXPECT_EQ(own.time, 30);
  EXPECT_EQ(EliteWave({.waveID = 10102, .manaCap = 9}).manaCap, 9);
}

}  // namespace
}  // namespace game
