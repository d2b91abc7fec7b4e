/*
 * Checks how the tower reacts to server answers: which calls reach the screen and the scene, when
 * a challenge silences them, and when a request is sent or refused with a tip. The fixture itself
 * stands in as both screen and scene and logs their calls in order. Answer brings the floor, then
 * the climb info, and hands over the log, so the next look starts with an empty one.
 */
#include "data/arena/arena_data_center.h"
#include "data/formation/main_line_up.h"
#include "data/infinite_tower/infinite_tower_data_center.h"
#include "data/pvp/pvp_data_center.h"
#include "enums/modes.h"
#include "shell/screen_slot.h"
#include "support/mode_test.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct InfiniteTowerTest : ModeTest, InfiniteTowerScreen, InfiniteTowerScene {
  using Tower = InfiniteTowerDataCenter;

  InfiniteTowerTest() {
    // The ID 732 joins floor 7, pass 3 and opponent 2: Answer(7) sets the first two, and
    // Challenge(2) adds the last and finds the power 4400.
    Tables({{"EndlessDekaronTemplateVO", "ID,fightingForce\n732,4400\n"},
            {"RestartCostTemplateVO", "ID,cost\n1,0\n2,50\n3,100\n"},
            {"VipPrivilegeTemplateVO", "ID,vipLv,endlessCount\n1,0,3\n2,1,2\n"}});
    MainLineUp::Get().slots.push_back(MakeShared<ArenaEmbattleInfo>());
  }

  void OnClimbInfoReceived() override { calls.push_back("climb"); }
  void OnFloorInfoReceived() override { calls.push_back("floor"); }
  void OnClimbInfoAndFloorInfoReceived() override { calls.push_back("both"); }
  void CreateBosses() override { calls.push_back("bosses"); }
  Names Answer(int32_t floor) {
    Receive<GC_Climb_StepsInfo_Msg>([&](auto& msg) { msg.steps = floor; });
    Receive<GC_Climb_Info_Msg>([](auto& msg) { msg.pass = 3; });
    return std::exchange(calls, {});
  }

  Names calls;
  Shared<Record> screen = ScreenSlot<InfiniteTowerScreen>::Fill(*this);
  Shared<Record> controller = ScreenSlot<InfiniteTowerScene>::Fill(*this);
};

TEST_F(InfiniteTowerTest, BossesAreBuiltOnceBothAnswersOfANewFloorHaveCome) {
  Tower::RequirestSeverData();
  EXPECT_THAT(Answer(7), ElementsAre("floor", "climb", "both", "bosses"));
  *Tower::State().climbInfo->threeStepList = {7};
  // The same floor 7 comes back after the sweep, so both answers are reported as a pair but no
  // bosses are built.
  Tower::SweepOut();
  EXPECT_THAT(Answer(7), ElementsAre("floor", "climb", "both"));
  // No request went before this, so even a new floor does not lead to a pair or to bosses.
  EXPECT_THAT(Answer(8), ElementsAre("floor", "climb"));
}

TEST_F(InfiniteTowerTest, AChallengeSilencesTheScreenUntilItIsRefusedOrSkipped) {
  Answer(7);
  Tower::Challenge(2);
  EXPECT_EQ(CurrentFight().opponent.power, 4400);
  EXPECT_EQ(CurrentFight().pvpType, EmPVPType::Tower);
  EXPECT_THAT(Answer(7), IsEmpty());
  RefuseLastRequest();
  EXPECT_THAT(Answer(7), ElementsAre("floor", "climb"));

  Tower::Challenge(2);
  // Emptied so that the last check sees just what the pass answers lead to.
  requests.Take();
  Receive<GC_Dekaron_Pass_Msg>();
  EXPECT_TRUE(Tower::State().isGoingToFight);
  PvpDataCenter::State().pvpSkipPlay = true;
  // With the fight skipped, the challenge is over at once and the climb info is asked for again.
  Receive<GC_Dekaron_Pass_Msg>();
  EXPECT_FALSE(Tower::State().isGoingToFight);
  EXPECT_THAT(requests.Take(), ElementsAre("CG_Get_ClimbInfo"));
}

TEST_F(InfiniteTowerTest, EqualAttributesFoldIntoTheFirst) {
  Receive<GC_Climb_Info_Msg>([](auto& msg) {
    for (const auto& [type, value] : {std::pair(5, 10), {7, 3}, {5, 4}}) {
      AddAtt& bonus = Add(msg.addAttList);
      bonus.atttype = type;
      bonus.attvalue = value;
    }
  });
  const auto& bonuses = *Tower::State().climbInfo->addAttList;
  // The two bonuses of type 5 add up in the first, 10 + 4 = 14. The third keeps its place with
  // type -1, so the list does not shift.
  EXPECT_EQ(bonuses.At(0)->attvalue, 14);
  EXPECT_EQ(bonuses.At(1)->atttype, 7);
  EXPECT_EQ(bonuses.At(2)->atttype, -1);
}

TEST_F(InfiniteTowerTest, AnExtraIsToldOnceItIsOpen) {
  const auto is_told = [&](int32_t status) {
    Receive<GC_Climb_ExpandInfo_Msg>([&](auto& msg) { msg.hiddenpassstatus = status; });
    return Tower::TakeMysteryNews();
  };
  EXPECT_FALSE(is_told(0));
  EXPECT_TRUE(is_told(1));
  // The call before took the news, and the same status does not bring it back.
  EXPECT_FALSE(is_told(1));
}

TEST_F(InfiniteTowerTest, SweepsAndResetsAreCheckedBeforeTheyAreSent) {
  *Tower::State().climbInfo->threeStepList = {3, 5};
  Tower::SweepOut();
  // No resets are left at this point. The refusal gives another tip at vipLv 0 than at vipLv 1.
  Tower::Reset();
  RoleDataCenter::Info().vipLv = 1;
  Tower::Reset();
  EXPECT_THAT(messages.Take(),
              ElementsAre("tip Id_InfiniteTower_CannotSweep", "tip Id_InfiniteTower_CannotReset2",
                          "tip Id_InfiniteTower_CannotReset"));
  Tower::State().climbInfo->resetcount = 1;  // of two, so the second price
  // One diamond short of the price of 50, so no request goes out.
  RoleDataCenter::Resources().diamond = 49;
  Tower::Reset();
  EXPECT_THAT(requests.Take(), IsEmpty());

  RoleDataCenter::Resources().diamond = 50;
  Tower::Reset();
  // Floor 5 is in threeStepList, so this sweep passes where the first did not.
  Tower::State().floorInfo->steps = 5;
  Tower::SweepOut();
  EXPECT_THAT(requests.Take(), ElementsAre("CG_Reset_Climb", "CG_Sweep_Steps"));
}

}  // namespace
}  // namespace game
