/*
 * Feeds server messages to three tower data centers and checks the state, screen callbacks, tips
 * and requests that follow. Each fixture loads small tables from which the expected values can be
 * worked out by hand, and its tests then send messages through Receive or a helper that wraps it.
 * The centers keep their state between messages, so the order within a test matters: later
 * expectations build on what earlier messages left behind.
 */
#include "tables/rows/towers.h"
#include "data/arena/arena_data_center.h"
#include "data/climbing_tower/climb_tower_data_center.h"
#include "data/infinite_tower/infinite_tower_data_center.h"
#include "data/items/item_entry.h"
#include "data/items/owned.h"
#include "data/pvp/pvp_data_center.h"
#include "data/twin_towers/double_tower_data_center.h"
#include "shell/screen_slot.h"
#include "support/mode_test.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct ClimbTowerTest : ModeTest {
  using Tower = ClimbTowerDataCenter;

  // The table has 14 layers but the cap is 12, so a page that ran to the end of the table instead
  // of the cap would show 13 and 14.
  ClimbTowerTest() {
    std::string layers = "ID\n";
    for (int id = 1; id <= 14; ++id) layers += Join(id, "\n");
    Tables({{"EndlessTowerTemplateVO", layers},
            {"ChallengeBattleRobotTemplateVO",
             "ID,hero1,hero2,hero3,hero4,hero5,hero6,hero7,hero8\n1,2,-1,0,1,-1,-1,-1,-1\n"},
            {"RobotHeroTemplateVO", "iD,heroID\n0,30\n1,10\n2,20\n"}});
    Constants().endlessTower_Maxlevel = 12;
  }
};

// A page has room for five layers and starts at (current - 1) / 5 * 5 + 1, so 5 shows 1 to 5 and 6
// shows 6 to 10. At 16 that start lies past the cap and only the closing entry is left.
TEST_F(ClimbTowerTest, ThePageHoldsTheCurrentLayerAndEndsWithTheTower) {
  const std::pair<int32_t, std::string> cases[] = {{5, "1+ 2+ 3+ 4+ 5* "}, {6, "6* 7 8 9 10 "},
                                                   {11, "11* 12 end "},    {12, "11+ 12* end "},
                                                   {13, "11+ 12+ end "},   {16, "end "}};
  for (const auto& [current, expected] : cases) {
    Receive<GC_Tower_Info_Msg>([&](auto& msg) { msg.towerId = current; });
    std::string page;
    for (const auto& layer : Tower::State().TowerDataList) {
      page += layer->isLastTowerLayer
                  ? "end "
                  : Join(layer->towerTemplate->ID, layer->isVictory ? "+" : "", layer->isOpen ? "* " : " ");
    }
    EXPECT_EQ(page, expected);
    // Layers 13 and 16 have no entry of their own, so the current data falls back to the closing
    // entry at the back of the list.
    const auto shown = Tower::GetTowerDataByID(current);
    EXPECT_EQ(Tower::State().CurrentTowerData, shown ? shown : Tower::State().TowerDataList.back());
  }
  // Layer 10 is a valid row, but the last message was for 16 and the lookup searches the loaded
  // page.
  EXPECT_FALSE(Tower::GetTowerDataByID(10));
}

TEST_F(ClimbTowerTest, OnlyNegativeSlotsOfARobotAreEmpty) {
  std::vector<int32_t> heroes;
  // Slots are row ids of the robot hero table: 2, -1, 0, 1 become heroes 20, 30, 10. Row 0 exists,
  // so dropping zeros as well would lose hero 30.
  const auto team = Tower::GetEnemyFormation(1);
  for (const auto& item : team.value()) heroes.push_back(item->itemId);
  EXPECT_THAT(heroes, ElementsAre(20, 30, 10));
  EXPECT_FALSE(Tower::GetEnemyFormation(2));
}

// The fixture is screen and scene at once, so the callbacks of both land in one list and their
// relative order can be checked.
struct InfiniteTowerTest : ModeTest, InfiniteTowerScreen, InfiniteTowerScene {
  using Tower = InfiniteTowerDataCenter;

  InfiniteTowerTest() {
    Tables({{"EndlessDekaronTemplateVO", "ID,fightingForce\n732,4400\n"},
            {"RestartCostTemplateVO", "ID,cost\n1,0\n2,50\n3,100\n"},
            {"VipPrivilegeTemplateVO", "ID,vipLv,endlessCount\n1,0,3\n2,1,2\n"}});
    ArenaDataCenter::State().myFormation.push_back(MakeShared<ArenaEmbattleInfo>());
  }

  void OnClimbInfoReceived() override { calls.push_back("climb"); }
  void OnFloorInfoReceived() override { calls.push_back("floor"); }
  void OnClimbInfoAndFloorInfoReceived() override { calls.push_back("both"); }
  void CreateBosses() override { calls.push_back("bosses"); }
  // Sends the floor first and the climb info second, then hands back the callbacks and leaves the
  // list empty for the next comparison.
  Names Answer(int32_t floor) {
    Receive<GC_Climb_StepsInfo_Msg>([&](auto& msg) { msg.steps = floor; });
    Receive<GC_Climb_Info_Msg>([](auto& msg) { msg.pass = 3; });
    return std::exchange(calls, {});
  }

  // Declared before the two slot records, so it is destroyed after them.
  Names calls;
  Shared<Record> screen = ScreenSlot<InfiniteTowerScreen>::Fill(*this);
  Shared<Record> controller = ScreenSlot<InfiniteTowerScene>::Fill(*this);
};

TEST_F(InfiniteTowerTest, BossesAreBuiltOnceBothAnswersOfANewFloorHaveCome) {
  Tower::RequirestSeverData();
  EXPECT_THAT(Answer(7), ElementsAre("floor", "climb", "both", "bosses"));
  // Clearing the marks lets the combined callback come again, but floor 7 is no longer new and no
  // bosses follow. Without another clearing, floor 8 brings just the two single callbacks.
  Tower::ResetMsgReceivedStatus();
  EXPECT_THAT(Answer(7), ElementsAre("floor", "climb", "both"));
  EXPECT_THAT(Answer(8), ElementsAre("floor", "climb"));
}

TEST_F(InfiniteTowerTest, AChallengeSilencesTheScreenUntilItIsRefusedOrSkipped) {
  Answer(7);
  // Floor 7, pass 3 from Answer and the argument 2 form row id 732, whose force is 4400.
  Tower::Challenge(2);
  EXPECT_EQ(CurrentFight().opponent.power, 4400);
  EXPECT_EQ(CurrentFight().pvpType, EmPVPType::Tower);
  EXPECT_THAT(Answer(7), IsEmpty());
  RefuseLastRequest();
  EXPECT_THAT(Answer(7), ElementsAre("floor", "climb"));

  Tower::Challenge(2);
  // Drops the requests logged so far, so that the last expectation sees what the pass answers
  // cause.
  requests.Take();
  Receive<GC_Dekaron_Pass_Msg>();
  EXPECT_TRUE(Tower::State().isGoingToFight);
  // With the replay skipped there is no fight to go to, so the same answer now clears the flag and
  // fresh climb info is requested.
  PvpDataCenter::State().pvpSkipPlay = true;
  Receive<GC_Dekaron_Pass_Msg>();
  EXPECT_FALSE(Tower::State().isGoingToFight);
  EXPECT_THAT(requests.Take(), ElementsAre("CG_Get_ClimbInfo"));
}

// Of the types 5, 7, 5 with values 10, 3, 4, the second 5 adds its 4 to the first and is then
// marked -1. The entry stays in the list, so positions do not shift.
TEST_F(InfiniteTowerTest, EqualAttributesFoldIntoTheFirst) {
  Receive<GC_Climb_Info_Msg>([](auto& msg) {
    for (const auto& [type, value] : {std::pair(5, 10), {7, 3}, {5, 4}}) {
      AddAtt& bonus = Add(msg.addAttList);
      bonus.atttype = type;
      bonus.attvalue = value;
    }
  });
  const auto& bonuses = *Tower::State().climbInfo->addAttList;
  EXPECT_EQ(bonuses.At(0)->attvalue, 14);
  EXPECT_EQ(bonuses.At(1)->atttype, 7);
  EXPECT_EQ(bonuses.At(2)->atttype, -1);
}

TEST_F(InfiniteTowerTest, TheNoticeOfAnExtraStaysDueUntilItWasShown) {
  const auto is_due = [&](int32_t status) {
    Receive<GC_Climb_ExpandInfo_Msg>([&](auto& msg) { msg.hiddenpassstatus = status; });
    return Tower::State().isMysteriousFloorNewOpen;
  };
  EXPECT_FALSE(is_due(0));
  EXPECT_TRUE(is_due(1));
  EXPECT_TRUE(is_due(1));
  // Repeating status 1 does not use up the notice; this flag does, even though the status stays
  // the same.
  Tower::State().isMysteriousFloorOpened = true;
  EXPECT_FALSE(is_due(1));
}

TEST_F(InfiniteTowerTest, SweepsAndResetsAreCheckedBeforeTheyAreSent) {
  *Tower::State().climbInfo->threeStepList = {3, 5};
  Tower::SweepOut();
  Tower::Reset();
  // The two reset tips have different causes: before this line the privilege row grants no resets,
  // while level 1 grants two but resetcount has not been filled.
  RoleDataCenter::Info().vipLv = 1;
  Tower::Reset();
  EXPECT_THAT(messages.Take(),
              ElementsAre("tip Id_InfiniteTower_CannotSweep", "tip Id_InfiniteTower_CannotReset2",
                          "tip Id_InfiniteTower_CannotReset"));
  Tower::State().climbInfo->resetcount = 1;  // of two, so the second price
  // The second price is 50, so 49 is one short and 50 is just enough. The empty list below also
  // covers the three refusals above.
  RoleDataCenter::Resources().diamond = 49;
  Tower::Reset();
  EXPECT_THAT(requests.Take(), IsEmpty());

  RoleDataCenter::Resources().diamond = 50;
  Tower::Reset();
  Tower::State().floorInfo->steps = 5;
  Tower::SweepOut();
  EXPECT_THAT(requests.Take(), ElementsAre("CG_Reset_Climb", "CG_Sweep_Steps"));
}

struct DoubleTowerTest : ModeTest {
  using Tower = DoubleClimbTowerDataCenter;

  // Both teams of level 1 use id 1 and differ in type, 1 for a team and 2 for a boss. Chapter 2
  // has difficulty 4, so mixing up the two numbers would show.
  DoubleTowerTest() {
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

  // Levels before passId count as cleared; is_cleared says whether passId itself does too.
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
    return PvpDataCenter::State().battleID;
  }
};

TEST_F(DoubleTowerTest, TheStatusLinksLevelsChaptersAndDifficulties) {
  Status(2);
  const auto chapter = Tower::GetCurrentChapterData();
  EXPECT_THAT(chapter->GetLevelList(), ElementsAre(Tower::GetLevelData(1), Tower::GetCurrentLevelData()));
  EXPECT_TRUE(Tower::GetLevelData(1)->IsTas());
  EXPECT_FALSE(Tower::GetLevelData(2)->IsTas());
  EXPECT_EQ(Tower::GetDifficultChaterDataList().size(), 1u);
  // The columns playerLimit, robotLimit and robotLimitSpecially of difficulty 1 become 101, 201
  // and 7, in that order.
  std::vector<std::tuple<int32_t, bool, bool>> buffs;
  for (const auto& buff : chapter->GetBuffList())
    buffs.emplace_back(buff->skillOrBuffID, buff->isSkill, buff->isBelongPlayer);
  EXPECT_THAT(buffs, ElementsAre(std::tuple(101, true, true), std::tuple(201, true, false),
                                 std::tuple(7, false, false)));

  Status(3);
  EXPECT_FALSE(Tower::GetCurrentLevelData()->IsTas());
  Status(3, 1);
  EXPECT_TRUE(Tower::GetCurrentLevelData()->IsTas());
  EXPECT_THAT(Tower::GetDifficultChaterDataDic().at(4), ElementsAre(Tower::GetChapterData(2)));
  // The name starts with the difficulty, not the chapter: level 3 is checkpoint 7 of chapter 2,
  // whose difficulty is 4.
  EXPECT_EQ(Tower::GetChapterLevelName(3), "4-7");
  EXPECT_EQ(Tower::GetChapterLevelName(9), "");
  // The first argument picks teamNum1 or teamNum2 and the second is the size to find. Rows 1 and 4
  // both have 3 in teamNum1, and row 1 is returned.
  EXPECT_EQ(Tower::GetDifficultTemplateByTeam(1, 3)->ID, 1);
  EXPECT_EQ(Tower::GetDifficultTemplateByTeam(2, 3)->ID, 4);
  EXPECT_FALSE(Tower::GetDifficultTemplateByTeam(3, 3));
}

TEST_F(DoubleTowerTest, ATeamListsItsHeroesAndABossShowsItsPortrait) {
  ZururUzurezivoriz::Install("doubleTower45 = {0} first\n");
  Status(1);
  const auto team = Tower::GetLevelData(1)->GetFirstTeamMonster(),
             boss = Tower::GetLevelData(1)->GetSecondMonster();
  EXPECT_EQ(team->roleName, "1-1 first");
  // The robot's slots are 1, 0, 2. Zero is an empty slot here, unlike in the climbing tower.
  ASSERT_EQ(team->heroBeanList->size(), 2u);
  EXPECT_EQ(team->heroBeanList->back()->heroModelId, 20);
  EXPECT_EQ(boss->image, 77);
  EXPECT_THAT(*boss->heroBeanList, IsEmpty());
}

TEST_F(DoubleTowerTest, AStatusKeepsTheChaptersRewardStates) {
  Status(1);
  // Comes between two statuses: chapters rebuilt from the tables alone would lose this mark.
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
      msg.lastPhysicalTime = kMonday - 61000;
    });
    Frames(3);
  };
  buy();
  EXPECT_THAT(published, IsEmpty());
  Status(1);
  buy();
  EXPECT_EQ(published.size(), 1u);
  EXPECT_EQ(OwnedCount(EItemType::DoubleTowerVit, 0), 9);
  // With powerTime 60000 and 61000 gone by since the last recovery, the rest is -1000; it is not
  // clamped to zero.
  EXPECT_EQ(Tower::GetVitRecoverTime(), -1000);
}

TEST_F(DoubleTowerTest, AWonFirstFightWaitsForTheSecond) {
  PrepareFight({.pvpType = EmPVPType::DoubleTower});
  // Zero means that nothing plays yet. The second answer starts the replay with the held battle
  // 11, not with 12.
  EXPECT_EQ(Fight(11, 1), 0);
  EXPECT_EQ(Fight(12, 1), 11);
  Tower::ResetFightMsgList();
  // A lost first fight has no second to wait for, so it plays at once. So does the won battle 31
  // below, because it is opened from a report.
  EXPECT_EQ(Fight(21, 0), 21);
  Tower::ResetFightMsgList();
  PrepareFight({.pvpType = EmPVPType::DoubleTower, .report = "31"});
  EXPECT_EQ(Fight(31, 1), 31);
}

}  // namespace
}  // namespace game
