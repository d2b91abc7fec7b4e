/*
 * Checks the double tower: how a status message builds levels, chapters and difficulties from the
 * tables, how enemy teams and bosses are described, and how rewards, purchases and battles change
 * that state. The fixture loads seven small tables that refer to each other. Status must come
 * first in most tests, since levels and chapters are read after it. Fight sends a battle result
 * and tells which battle the PVP store replays.
 */
#include "tables/rows/twin_towers.h"
#include "data/items/owned.h"
#include "data/pvp/pvp_data_center.h"
#include "data/twin_towers/double_tower_data_center.h"
#include "data_types/DoubleClimbTowerBuyVit.h"
#include "enums/items.h"
#include "enums/modes.h"
#include "support/mode_test.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct DoubleTowerTest : ModeTest {
  using Tower = DoubleClimbTowerDataCenter;

  DoubleTowerTest() {
    // Levels 1 and 2 belong to chapter 1, and level 3 to chapter 2 with difficulty 4. Level 1 has
    // both kinds of enemy: type 1 is a team, type 2 a boss. Robot 1 leaves its second place empty
    // with a 0.
    Tables({{"DoubleTowerTemplateVO",
             "ID,chapter,checkpoint,teamType1,teamId1,teamType2,teamId2\n"
             "1,1,1,1,1,2,1\n2,1,2,0,0,0,0\n3,2,7,0,0,0,0\n"},
            {"DoubleTowerChapteTemplateVO", "ID,difficultyLv\n1,1\n2,4\n"},
            {"DoubleTowerDifficuTemplateVO",
             "ID,teamNum1,teamNum2,playerLimit,robotLimit,robotLimitSpecially\n"
             "1,3,2,101,201,7\n4,3,3,,,\n"},
            {"DoubleTowerConstantTemplateVO", "id,powerTime,maxImum\n1,60000,3\n"},
            {"DoubleTowerRobotTemplateVO", "ID,hero1,hero2,hero3\n1,1,0,2\n"},
            {"RobotHeroTemplateVO", "iD,heroID\n1,10\n2,20\n"},
            {"HeroTemplateVO", "heroID,piture\n10,77\n20,88\n"}});
  }

  // Levels before this one count as passed; the level itself does so only if is_cleared is set.
  void Status(int32_t level, int32_t is_cleared = 0) {
    Receive<GC_Show_TeamClimb_Info_Msg>([&](auto& msg) {
      msg.passId = level;
      msg.isPlayer = is_cleared;
    });
  }
  // Returns the battle that is being replayed afterwards.
  int64_t Fight(int64_t battle, int32_t won) {
    Receive<GC_PVP_Battle_Msg>([&](auto& msg) {
      msg.battleId = battle;
      msg.iswin = won;
    });
    // Zero means that nothing is replayed yet.
    return PvpDataCenter::State().battleID;
  }
};

TEST_F(DoubleTowerTest, TheStatusLinksLevelsChaptersAndDifficulties) {
  Status(2);
  const auto chapter = Tower::GetCurrentChapterData();
  // The pointers are compared, so the chapter has to list the same level objects that the lookups
  // return.
  EXPECT_THAT(chapter->GetLevelList(), ElementsAre(Tower::GetLevelData(1), Tower::GetCurrentLevelData()));
  EXPECT_TRUE(Tower::GetLevelData(1)->IsPassed());
  EXPECT_FALSE(Tower::GetLevelData(2)->IsPassed());
  EXPECT_EQ(Tower::GetDifficultChaterDataList().size(), 1u);
  std::vector<std::tuple<int32_t, bool, bool>> buffs;
  // Row 1 yields three in column order: 101 is a skill of the player, 201 a skill of the other
  // side, and 7 is no skill.
  for (const auto& buff : chapter->GetBuffList())
    buffs.emplace_back(buff->skillOrBuffID, buff->isSkill, buff->isBelongPlayer);
  EXPECT_THAT(buffs, ElementsAre(std::tuple(101, true, true), std::tuple(201, true, false),
                                 std::tuple(7, false, false)));

  // The highest level has none after it to show that it was passed, so the flag has to tell.
  Status(3);
  EXPECT_FALSE(Tower::GetCurrentLevelData()->IsPassed());
  Status(3, 1);
  EXPECT_TRUE(Tower::GetCurrentLevelData()->IsPassed());
  EXPECT_THAT(Tower::GetDifficultChaterDataDic().at(4), ElementsAre(Tower::GetChapterData(2)));
  // The name joins the chapter's difficulty and the level's checkpoint: level 3 is in chapter 2,
  // of difficulty 4, at checkpoint 7. A level without a row has an empty name.
  EXPECT_EQ(Tower::GetChapterLevelName(3), "4-7");
  EXPECT_EQ(Tower::GetChapterLevelName(9), "");
  // The first number picks the column and the second is looked for in it. Both rows have 3 as
  // teamNum1 and the first wins; only row 4 has 3 as teamNum2; there is no third column.
  EXPECT_EQ(Tower::GetDifficultTemplateByTeam(1, 3)->ID, 1);
  EXPECT_EQ(Tower::GetDifficultTemplateByTeam(2, 3)->ID, 4);
  EXPECT_FALSE(Tower::GetDifficultTemplateByTeam(3, 3));
}

TEST_F(DoubleTowerTest, ATeamListsItsHeroesAndABossShowsItsPortrait) {
  // The placeholder takes the level's name, so level 1 gives "1-1 first".
  Localization::Install("doubleTower45 = {0} first\n");
  Status(1);
  const auto team = Tower::GetLevelData(1)->GetFirstTeamMonster(),
             boss = Tower::GetLevelData(1)->GetSecondMonster();
  EXPECT_EQ(team->roleName, "1-1 first");
  // The empty second place is skipped, leaving robot heroes 1 and 2, whose heroes are 10 and 20.
  // It is asserted because back() needs an element.
  ASSERT_EQ(team->heroBeanList->size(), 2u);
  EXPECT_EQ(team->heroBeanList->back()->heroModelId, 20);
  // The portrait 77 is that of hero 10, and a boss lists no heroes.
  EXPECT_EQ(boss->image, 77);
  EXPECT_THAT(*boss->heroBeanList, IsEmpty());
}

TEST_F(DoubleTowerTest, AStatusKeepsTheChaptersRewardStates) {
  Status(1);
  // The reward states arrive between two statuses, so the second status must not wipe them.
  Receive<GC_Show_Section_Reward_Msg>([](auto& msg) { Add(msg.teamClimbSectionReward).sectionId = 2; });
  Status(2);
  EXPECT_TRUE(Tower::GetChapterData(2)->GetChapterAwardState());
  EXPECT_FALSE(Tower::GetChapterData(1)->GetChapterAwardState());
}

TEST_F(DoubleTowerTest, APurchasePatchesTheStatusOnlyOnceThereIsOne) {
  const auto& published = Published(EmDataType::DoubleClimbTowerBuyVit);
  const auto buy = [&] {
    Receive<GC_Buy_TeamClimb_Physical_Msg>([](auto& msg) {
      msg.physical = 9;
      // With a powerTime of 60000 the next point was due at kMonday - 1000. The time left is
      // therefore -1000 and is not raised to zero.
      msg.lastPhysicalTime = kMonday - 61000;
    });
    Frames(3);
  };
  // Without a status there is nothing to patch, so the same answer publishes nothing the first
  // time.
  buy();
  EXPECT_THAT(published, IsEmpty());
  Status(1);
  buy();
  EXPECT_EQ(published.size(), 1u);
  EXPECT_EQ(OwnedCount(EItemType::DoubleTowerVit, 0), 9);
  EXPECT_EQ(Tower::GetVitRecoverTime(), -1000);
}

TEST_F(DoubleTowerTest, AWonFirstFightWaitsForTheSecond) {
  PrepareFight({.pvpType = EmPVPType::DoubleTower});
  // A win in the first fight is held back, and after the second the replay starts with battle 11.
  EXPECT_EQ(Fight(11, 1), 0);
  EXPECT_EQ(Fight(12, 1), 11);
  Tower::ResetFightMsgList();
  // A lost first fight has no second, so it is replayed at once.
  EXPECT_EQ(Fight(21, 0), 21);
  Tower::ResetFightMsgList();
  // A battle watched from a report does not wait either, even though it was won.
  PrepareFight({.pvpType = EmPVPType::DoubleTower, .report = "31"});
  EXPECT_EQ(Fight(31, 1), 31);
}

}  // namespace
}  // namespace game
