/*
 * Checks how the text of a wave becomes a list of pauses and waves with groups of monsters, and
 * how boxes in battle are timed and chosen. ReadSpawns splits the text and looks up the named
 * groups in BattleGroupVO, so SetUp loads that table first. Faults are logged, not thrown, and
 * what could be read is kept.
 */
#include "tables/rules/waves.h"

#include <gmock/gmock.h>

#include "support/log.h"
#include "support/tables.h"
#include "tables/rows/waves.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// A list of monsters has entries "begin,monster,count,interval,place on the path,time of its birth". A wave
// names it by its group: "begin,group,path,path...".
class SpawnTest : public testing::Test {
 protected:
  void SetUp() override {
    LoadTables({{"BattleGroupVO", R"(groupID,random,monster1,monster2,monster3,monster4,monster5,monster6
5,0,"500,1001|0,1002,3,1000","100,1003",,,,
6,1,",1001,1,0,12000,7",,,,,
7,0,"0,1","0,2","0,3","0,4","0,5","0,6"
)"}});
  }
  static std::vector<int32_t> Paths(const BigWave& wave) {
    std::vector<int32_t> paths;
    for (const SpawnGroup& group : wave.groups) paths.push_back(group.path);
    return paths;
  }
  LoggedLines log;
};

TEST_F(SpawnTest, ReadsPausesAndGroups) {
  const auto waves = ReadSpawns("3000~2000,5,7,8~~4000");
  ASSERT_EQ(waves.size(), 2);  // the last pause is dropped
  EXPECT_TRUE(waves[0].is_pause);
  EXPECT_EQ(waves[0].duration, 3000);
  const BigWave& wave = waves[1];
  EXPECT_EQ(wave.count, 5);
  EXPECT_EQ(wave.duration, 4000);
  EXPECT_THAT(wave.paths, ElementsAre(7, 8));
  // The lists of group 5 go to the paths in order: the first, with two entries, to path 7 and the
  // second to path 8.
  EXPECT_THAT(Paths(wave), ElementsAre(7, 7, 8));
  // Times in a group are added to the wave's 2000. The three monsters of the second entry come
  // 1000 apart, so the last is born at 2000 + 2 * 1000 = 4000.
  EXPECT_EQ(wave.groups[0].begin, 2500);
  EXPECT_EQ(wave.groups[0].count, 1);
  EXPECT_EQ(wave.groups[1].begin, 2000);
  EXPECT_EQ(wave.groups[1].end, 4000);
  EXPECT_EQ(wave.groups[2].monster, 1003);
  EXPECT_THAT(log.Take(), ElementsAre());
}

TEST_F(SpawnTest, LeavesThePathToChance) {
  const auto waves = ReadSpawns("0,6,7,8,9");
  ASSERT_EQ(waves[0].groups.size(), 1);
  const SpawnGroup& group = waves[0].groups[0];
  // Group 6 is random, so the path stays 0 and the choices are kept in paths.
  EXPECT_EQ(group.path, 0);
  EXPECT_THAT(group.paths, ElementsAre(7, 8, 9));
  EXPECT_EQ(group.monster, 1001);  // an empty number is 0 and keeps its place
  // 12000 is above 10000, so it is logged and becomes 0.
  EXPECT_EQ(group.path_percent, 0);
  EXPECT_EQ(group.birth_time, 7);
  EXPECT_THAT(log.Take(), ElementsAre("Wrong Path Percent in ,1001,1,0,12000,7 of BattleGroupVO"));
}

TEST_F(SpawnTest, KeepsWhatCameBeforeAFault) {
  EXPECT_EQ(ReadSpawns("1000|2000,5,7")[0].groups.size(), 2);
  EXPECT_THAT(log.Take(), ElementsAre("GenerateSubWaveMonster Error: content=1000|2000,5,7 in pos=0"));
  // Group 7 has six lists, so its seventh path is a fault; group 5 has two, so its third is. The
  // paths before them stay.
  EXPECT_THAT(Paths(ReadSpawns("0,7,1,2,3,4,5,6,7|0,5,1,2,3")[0]), ElementsAre(1, 2, 3, 4, 5, 6, 1, 1, 2));
  EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("in pos=0"), HasSubstr("in pos=1")));
  EXPECT_TRUE(ReadSpawns("0,99,1")[0].groups.empty());
  EXPECT_THAT(log.Take(), ElementsAre("Id=99 isn't found in BattleGroupVO"));
  EXPECT_TRUE(ReadSpawns("").empty());
}

TEST(BattleBoxTest, ComeByTimeAndWeight) {
  const BattleBoxVO boxes{
      .interval1 = 5000, .time2 = 30000, .interval2 = 2000, .weight1 = 3000, .weight2 = 5000};
  EXPECT_EQ(BoxInterval(boxes, 29999), 5000);
  EXPECT_EQ(BoxInterval(boxes, 30000), 2000);
  // The weights are added up: below 3000 is kind 1, below 8000 kind 2, and the rest kind 3.
  EXPECT_EQ(BoxKind(boxes, 2999), 1);
  EXPECT_EQ(BoxKind(boxes, 3000), 2);
  EXPECT_EQ(BoxKind(boxes, 8000), 3);
}

}  // namespace
}  // namespace game
