#include "tables/rules/battles.h"

#include <gmock/gmock.h>

#include "support/tables.h"
#include "tables/rows/elite_copy.h"
#include "tables/rows/waves.h"

namespace game {
namespace {

using testing::ElementsAre;

TEST(BattleRulesTest, ScaleMonstersByPower) {
  LoadTables({{"BattleDifficultyTemplateVO",
               "ID,battleNum,difficultyNum,weakenNum\n1,\"1000,2000\",\"80,120\",0.5\n2,\"2000,3000\",\"200,"
               "300\",1\n3,\"1\",,1\n"}});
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
  EXPECT_EQ(own.manaCap, 50);
  EXPECT_EQ(own.heroCountLimit, 4);
  EXPECT_EQ(own.time, 30);
  EXPECT_EQ(EliteWave({.waveID = 10102, .manaCap = 9}).manaCap, 9);
}

TEST(BattleRulesTest, ListTheStepsOfANightmare) {
  LoadTables({{"hardDetailsTemplateVO", "waveID,hurdleNum\n1,2\n2,0\n"},
              {"hardConfigureTemplateVO", "id,waveID\n11,1\n21,2\n12,1\n13,1\n22,2\n"}});
  const auto ids = [](int32_t wave) {
    std::vector<int32_t> list;
    for (const auto* step : NightmareSteps(wave)) list.push_back(step->id);
    return list;
  };
  EXPECT_THAT(ids(1), ElementsAre(11, 12));
  EXPECT_THAT(ids(2), ElementsAre(21, 22));
}

TEST(BattleRulesTest, ReadRewardsFromText) {
  EXPECT_THAT(ReadRewards("8,1001,5|8,1002||3,0,100|1,x,1"),
              ElementsAre(Reward{8, 1001, 5}, Reward{3, 0, 100}));
}

}  // namespace
}  // namespace game
