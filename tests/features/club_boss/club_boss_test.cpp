/*
 * Fights the club's bosses on two panels, the world boss and the army bosses reached through its
 * door, and hands out what they leave. Most tests sign in as the member with the world boss panel
 * already open, which also loads the list that OwnDamage reads. Damage, fights left and rewards
 * are compared before and after, in several tests again after a new login. Revivals and nearly
 * beaten bosses are set up through prepared replies, the server's record or the client's own
 * state.
 */
#include "core/deadline.h"
#include "core/durations.h"
#include "data/club/club_boss_data_center.h"
#include "data/publish.h"
#include "data/role/role_data_center.h"
#include "data_types/ARMY_BOSS_INFOLIST.h"
#include "features/club_boss/level_strip.h"
#include "panels/ClubArmyBossPanel.h"
#include "panels/ClubAssignTheTreasurePanel.h"
#include "panels/ClubBossPropsPanel.h"
#include "panels/ClubBossSendItemPanel.h"
#include "panels/ClubWorldBossUIPanel.h"
#include "panels/CommonRewardPanel.h"
#include "protocol/charge.h"
#include "protocol/clubboss.h"
#include "support/duel_test.h"

namespace game::club_boss {
namespace {

using namespace testing;
using Boss = ClubBossDataCenter;

constexpr int32_t kGems = 4;  // a product that lifts the member's VIP level

class ClubBossTest : public DuelTest {
 protected:
  using DuelTest::DuelTest;
  static int64_t OwnDamage() {
    // The list is read without a check for null, so a panel or request that fills it must come
    // first. A player who is not on it has done no damage and counts as 0.
    for (const auto& member : *Boss::State().msgCache->roleList) {
      if (member->rolekey == RoleDataCenter::Info().roleKey) return member->hurt;
    }
    return 0;
  }
};

class ClubBossMemberTest : public ClubBossTest {
 protected:
  ClubBossMemberTest() : ClubBossTest("member") { Open(panels::ClubWorldBossUIPanel); }
};

TEST_F(ClubBossMemberTest, AFightHurtsTheBossAndIsRememberedByTheClub) {
  // Without this the check for more than 0 at the end could pass on damage from an earlier fight.
  EXPECT_EQ(OwnDamage(), 0);
  Tap("fight");
  FightWithTeam();
  ASSERT_TRUE(IsOpen(panels::ClubWorldBossUIPanel));
  EXPECT_THAT(Texts("fightTimes"), ElementsAre("Fights left: 1/2"));
  SignInAgain();
  Open(panels::ClubWorldBossUIPanel);
  EXPECT_GT(OwnDamage(), 0);
  EXPECT_THAT(Texts("fightTimes"), ElementsAre("Fights left: 1/2"));
}

TEST_F(ClubBossMemberTest, TheWeeklyRewardIsTakenOnce) {
  const int32_t gems = RoleDataCenter::Resources().diamond;
  Tap("weekTab");
  Tap("takeWeekReward");
  EXPECT_GT(RoleDataCenter::Resources().diamond, gems);
  Close(panels::CommonRewardPanel);
  EXPECT_THAT(Texts("noWeekReward"), ElementsAre(HasSubstr("next week")));
  SignInAgain();
  Open(panels::ClubWorldBossUIPanel);
  // After the reward is taken the server reports 0 here, also to a new session.
  EXPECT_EQ(Boss::State().clubBossInfo->isReceieve, 0);
}

TEST_F(ClubBossMemberTest, ARevivingBossCannotBeFoughtUntilItIsBack) {
  // The revival lies 9000 milliseconds ahead, so the ten seconds below carry the clock just past
  // it.
  Answer("GC_Get_Club_BossInfo", R"({"bossReliveTime": 9000, "surplustimes": 1})");
  EXPECT_FALSE(IsShown("fight"));
  Pass(10);
  Settle();
  EXPECT_TRUE(IsShown("fight"));
}

TEST_F(ClubBossMemberTest, ABossWhoHasGotUpOpensHisLevelAgain) {
  Open(panels::ClubArmyBossPanel);
  // Written straight into the client's state, so the panel learns of it only through the Publish
  // that follows.
  Boss::State().clubBossInfo->bossReliveTime = Deadline::In(9000);
  Publish(EmDataType::ARMY_BOSS_INFOLIST);
  Frames(3);
  EXPECT_THAT(Texts("revival"), ElementsAre(HasSubstr("comes in")));
  EXPECT_FALSE(IsShown("fight"));
  Pass(10);
  Settle();
  Tap("fight");
  EXPECT_TRUE(IsShown("fightFomationBtn"));
}

TEST_F(ClubBossMemberTest, TheLevelsAreBehindTheirDoorWithTheSameFights) {
  EXPECT_TRUE(IsShown("levelDot"));
  Tap("levelRewards");
  ASSERT_TRUE(IsOpen(panels::ClubArmyBossPanel));
  EXPECT_FALSE(IsShown("laterKills"));
  Tap("firstKills/0/collect");
  ASSERT_TRUE(IsOpen(panels::CommonRewardPanel));
  Close(panels::CommonRewardPanel);
  EXPECT_FALSE(IsShown("collectAll"));
  Tap("closeRewards");
  EXPECT_FALSE(IsShown("rewardDot"));
  EXPECT_THAT(Texts("fightTimes"), ElementsAre("2/2"));
  EXPECT_FALSE(IsShown("donors"));
  // The pointer blinks, so its state at this moment is not fixed. The test keeps what it sees and
  // expects the opposite three seconds later.
  const bool points = IsShown("canFight");  // which comes and goes
  Pass(3);
  EXPECT_NE(IsShown("canFight"), points);
  Tap("fight");
  FightWithTeam();
  EXPECT_FALSE(IsShown("closeRewards"));
  Close(panels::ClubArmyBossPanel);
  EXPECT_TRUE(IsOpen(panels::ClubWorldBossUIPanel));
  // The dot at the door was lit at the start; with the reward collected and the fight fought it
  // must be out.
  EXPECT_FALSE(IsShown("levelDot"));
}

TEST_F(ClubBossMemberTest, ABossThatFellLeavesBeforeTheNextOneComes) {
  // So much damage is already on the record that the next fight fells the boss, and its waking
  // time is an hour past, so it can be fought now.
  WillHold("club_boss", Join(R"({"lost": 1000000000000, "wakes": )", ServerNow() - kHour, "}"));
  Open(panels::ClubArmyBossPanel);
  EXPECT_THAT(Texts("levelStrip"), ElementsAre("Lv.6", "Lv.7", "Lv.8", "Lv.9", "Lv.10"));
  const auto boss = Texts("bossName");
  Tap("fight");
  FightWithTeam();
  ASSERT_TRUE(IsOpen(panels::ClubArmyBossPanel));
  Frames(60);
  EXPECT_NE(Texts("bossName"), boss);
  // The strip has its current level in the middle: it moves from 8 to 9, and each label goes one
  // place on.
  EXPECT_THAT(Texts("levelStrip"), ElementsAre("Lv.7", "Lv.8", "Lv.9", "Lv.10", "Lv.11"));
}

TEST_F(ClubBossMemberTest, TheArmyBossesAreFoughtInTheirOrder) {
  Open(panels::ClubArmyBossPanel);
  const auto boss = Texts("bossName");
  Tap("pager/next");
  // The boss shown by the pager is the second one, and it stays closed until the first has fallen.
  Tap("fight");  // which tells that it is not its turn
  EXPECT_THAT(Texts(), Contains(HasSubstr("First beat")));
  Tap("pager/previous");
  EXPECT_EQ(Texts("bossName"), boss);
  Tap("fight");
  FightWithTeam();
  ASSERT_TRUE(IsOpen(panels::ClubArmyBossPanel));
  Tap("damage");
  EXPECT_GT(OwnDamage(), 0);
}

TEST_F(ClubBossMemberTest, OneMoreFightCostsWhatThePlayerHasAgreedTo) {
  Open(panels::ClubArmyBossPanel);
  Tap("buyFight");
  ChargeCGMessage::CG_Charge_Direct(kGems);  // its price rises while he is asked
  Settle();
  Close(panels::CommonRewardPanel);
  // Takes out the messages of the charge, so that the next checks see only what the two
  // confirmations send.
  Sent();
  // This agrees to the old price. Since it no longer holds, no purchase may go out; the player is
  // asked again instead.
  Tap("OKBtn");
  EXPECT_THAT(Sent(), Not(Contains(HasSubstr("Buy_BattleCount"))));
  Tap("OKBtn");  // of the question with the new one
  EXPECT_THAT(Sent(), Contains(HasSubstr("Buy_BattleCount")));
}

TEST_F(ClubBossTest, TheStripOfLevelsIsEmptyBeyondTheFirstAndTheLast) {
  EXPECT_THAT(LevelStrip(1, 10), ElementsAre("", "", "Lv.1", "Lv.2", "Lv.3"));
  EXPECT_THAT(LevelStrip(2, 10), ElementsAre("", "Lv.1", "Lv.2", "Lv.3", "Lv.4"));
  // Five places around level 9 would be 7 to 11; with 10 as the last level the fifth stays blank.
  // The current level keeps the third place at both ends.
  EXPECT_THAT(LevelStrip(9, 10), ElementsAre("Lv.7", "Lv.8", "Lv.9", "Lv.10", ""));
  EXPECT_THAT(LevelStrip(10, 10), ElementsAre("Lv.8", "Lv.9", "Lv.10", "", ""));
}

TEST_F(ClubBossTest, AnOfficerHandsOutAPartOfAStack) {
  SignIn("leader");
  ClubbossCGMessage::CG_ClubBoss_Show_BagInfo_List();
  Settle();
  const auto entry = Boss::wareHouseList().front();
  const int32_t count = entry->bossItem->count;
  Open(panels::ClubBossPropsPanel, {entry});
  Tap("action");
  // The amount starts at 1, so one tap makes it 2, the number missing from the stack below.
  Tap("plus");
  Tap("confirm");
  ASSERT_TRUE(IsOpen(panels::ClubAssignTheTreasurePanel));
  Tap("members/1");
  EXPECT_FALSE(IsOpen(panels::ClubAssignTheTreasurePanel));
  EXPECT_EQ(Boss::wareHouseList().front()->bossItem->count, count - 2);
  SignInAgain();
  // The warehouse is not shown by any open panel after the login, so it has to be requested before
  // its list is read.
  ClubbossCGMessage::CG_ClubBoss_Show_BagInfo_List();
  Settle();
  EXPECT_EQ(Boss::wareHouseList().front()->bossItem->count, count - 2);
}

}  // namespace
}  // namespace game::club_boss
