/*
 * Plays the siege of the world boss through its screens. The fixture signs in and opens the boss
 * screen; the tests then tap widgets, let time pass or feed in a server message with Answer, and
 * compare the shown texts and the data centers with what should follow. Fights run through the
 * battle state, and SkipToResult cuts them short. Where something has to last, the test signs in
 * again and opens the screen anew before it looks.
 */
#include "data/pvp/pvp_data_center.h"
#include "data/role/role_data_center.h"
#include "data/world_boss/world_boss_data_center.h"
#include "enums/game_flow.h"
#include "enums/items.h"
#include "features/world_boss/boss_buffs.h"
#include "panels/WorldBossBuffUIpanel.h"
#include "panels/WorldBossResultPanel.h"
#include "panels/WorldBossUIPanel.h"
#include "support/scene_test.h"
#include "widgets/stage/model_controller.h"

namespace game::world_boss {
namespace {

using testing::Contains;
using testing::ElementsAre;

class WorldBossTest : public SceneTest {
 protected:
  WorldBossTest() : SceneTest("veteran") { Open(panels::WorldBossUIPanel); }

  // Needs a battle that is already running. The assertions in here end just this helper, not the
  // test that called it, so after a failure the test still goes on to its next line.
  void SkipToResult() {
    Pass(5);
    Tap("skipBtn");
    // Bounded, so that a result panel that fails to open ends in the assertion below instead of a
    // hang.
    for (int i = 0; i < 50 && !IsOpen(panels::WorldBossResultPanel); ++i) Settle();
    ASSERT_TRUE(IsOpen(panels::WorldBossResultPanel));
    Pass(2);
  }
};

TEST_F(WorldBossTest, AFightHurtsTheBossAndLeadsBackToIt) {
  EXPECT_THAT(Texts("fightTimes"), ElementsAre("Fights left: 3"));
  EXPECT_THAT(Texts("foreStr"), ElementsAre("The beast is awake. Attack!"));
  Tap("fightBtn");
  // A copy and not a reference, because the opening round has to be compared with the boss as he
  // was before the fight.
  const WorldBossInfo boss = *WorldBossDataCenter::State().bossInfo;
  Tap("fightFomationBtn");
  Until(GameState::GS_BATTLE_PVP);
  const PVPRoundInfo& opening = *PvpDataCenter::State().pvpBattleList->front()->roundInfoList->front();
  // Converts before it divides, since whole numbers would give 0 for a boss at 3 of 4.
  const auto share = [](int64_t left, int64_t whole) {
    return static_cast<double>(left) / static_cast<double>(whole);
  };
  const double hurt = std::min(share(opening.myCurehp, opening.mymaxhp),  // whichever side he begins on
                               share(opening.enemyCurehp, opening.enemymaxhp));
  EXPECT_NEAR(hurt, share(boss.bossHp, boss.maxHp), 0.01);
  SkipToResult();
  // Kept because watching the same fight again must end with the same figure. The two viewings
  // cost one fight between them, so the count goes from 3 to 2.
  const auto damage = Texts("thisTimeDmgLbl");
  EXPECT_NE(damage, std::vector<std::string>{"0"});
  EXPECT_FALSE(IsShown("WorldBossResultPanel/stars")) << "he still stands";
  Tap("watch");
  Until(GameState::GS_BATTLE_PVP);
  SkipToResult();
  EXPECT_EQ(Texts("thisTimeDmgLbl"), damage);
  Tap("back");
  Until(GameState::GS_CITY);
  ASSERT_TRUE(IsOpen(panels::WorldBossUIPanel));
  EXPECT_THAT(Texts("fightTimes"), ElementsAre("Fights left: 2"));

  SignInAgain();
  Open(panels::WorldBossUIPanel);
  EXPECT_GT(WorldBossDataCenter::State().myRankInfo->hurt, 0);
}

TEST_F(WorldBossTest, TheResultOfAFallenBossComesInStepsAndATapShowsAllAtOnce) {
  // The result is put in place before the panel opens, so no fight is needed to reach a fallen
  // boss.
  const auto result = MakeShared<GC_Boss_battle_reward_Msg>();
  result->finalHurt = 5;
  WorldBossDataCenter::KeepResult(result);
  PvpDataCenter::State().result = 1;
  game::Open(panels::WorldBossResultPanel);
  // Two frames catch the panel midway: the title is there, while the back button and the third
  // star are still to come.
  Frames(2);
  EXPECT_FALSE(IsShown("WorldBossResultPanel/back"));
  EXPECT_THAT(Texts("WorldBossResultPanel/title"), ElementsAre("The beast has fallen!"));
  EXPECT_FALSE(IsShown("stars/third/lit"));
  Tap("WorldBossResultPanel/dialog");
  EXPECT_TRUE(IsShown("stars/third/lit"));
  EXPECT_TRUE(IsShown("WorldBossResultPanel/watch"));
}

TEST_F(WorldBossTest, WithoutFightsLeftTheButtonSellsOne) {
  const int32_t gems = RoleDataCenter::Resources().diamond;
  // With no fights left and none bought yet, the fight button sells one. This first purchase costs
  // 20 diamonds.
  Answer("GC_WorldBoss_FightTimes", R"({"canFightTimes": 0, "haveBuyTimes": 0})");
  EXPECT_THAT(Texts("fightLabel"), ElementsAre("Buy a fight"));
  EXPECT_THAT(Texts("foreStr"), ElementsAre("No fights left today."));
  Tap("fightBtn");
  Tap("OKBtn");
  EXPECT_THAT(Texts("foreStr"), ElementsAre("The beast is awake. Attack!"));
  EXPECT_EQ(RoleDataCenter::Resources().diamond, gems - 20);
  EXPECT_EQ(WorldBossDataCenter::State().boughtTimes, 1);

  Answer("GC_WorldBoss_FightTimes", R"({"canFightTimes": 0, "haveBuyTimes": 5})");
  // Empties the list of requests, so that the check below sees just what the tap sends.
  Sent();
  Tap("fightBtn");
  EXPECT_THAT(Sent(), ElementsAre());
  EXPECT_THAT(Texts(), Contains("No fights left today.").Times(2)) << "in the screen and in a note";
}

TEST_F(WorldBossTest, WhoeverLooksOnSeesWhatTheOthersDo) {
  const auto health = Texts("bossHpLbl");
  LetHoursPass(1);
  Pass(301);
  EXPECT_NE(Texts("bossHpLbl"), health);
}

TEST_F(WorldBossTest, BetweenTwoSiegesTheNextOneIsAwaited) {
  // Feeds in an update and returns the timer line it leads to. Type 1 counts down to the end of
  // the siege, and so does type 0 with 60000 to wait; type 0 with 0 to wait counts down to the
  // next beginning.
  const auto clock = [&](int type, int until_next_boss) {
    Answer("GC_WorldBoss_Update",
           Join(R"({"worldBossActivityEndTime": 300000, "WorldBosssInfo": {"bpssId": 1}, "type": )", type,
                R"(, "worldBossRefreshTime": )", until_next_boss, "}"));
    return Texts("activityEndTimer").front();
  };
  EXPECT_THAT(clock(1, 0), testing::StartsWith("The siege ends in"));
  EXPECT_THAT(clock(0, 60000), testing::StartsWith("The siege ends in"));  // its next boss is on the way
  EXPECT_THAT(clock(0, 0), testing::StartsWith("The next siege begins in"));

  const auto is_grey = [this](std::string_view screen) {
    return Find(screen).GetComponentInChildren<DisplayModelController>()->modelObj->Gray();
  };
  EXPECT_TRUE(is_grey("WorldBossUIPanel"));
  Open("City/HeroInfoPanel");
  // The boss screen lies open beneath while this update arrives. The grey must stay with its own
  // model and not reach the one in the panel above.
  Answer("GC_WorldBoss_Update", R"({"WorldBosssInfo": {"bpssId": 1}})");
  EXPECT_FALSE(is_grey("HeroInfoPanel")) << "which stands above";
}

TEST_F(WorldBossTest, NothingIsSoldForASiegeThatIsOver) {
  Tap("buyBuffBtn");
  ASSERT_TRUE(IsOpen(panels::WorldBossBuffUIpanel));
  // Type 0 arrives with no next boss announced while the shop is open, and the shop has to close
  // without a tap.
  Answer("GC_WorldBoss_Update",
         R"({"type": 0, "worldBossActivityEndTime": 300000, "WorldBosssInfo": {"bpssId": 1}})");
  EXPECT_FALSE(IsOpen(panels::WorldBossBuffUIpanel));
}

TEST_F(WorldBossTest, ThePlayersHeadIsShownOnlyBelowOtherHeads) {
  EXPECT_FALSE(IsShown("ranking/ranks/0/roleImg"));
  EXPECT_FALSE(IsShown("ranking/ownRow/roleImg"));
  EXPECT_TRUE(IsShown("ranking/ownRow/ownMark"));
}

TEST_F(WorldBossTest, ClubsAreRankedByWhatTheirMembersHaveDone) {
  Tap("clubTab");
  // The damage is the last text in a club's row. Its commas go first because stoll stops at a
  // character that is no digit: 1,234 would read as 1.
  const auto done = [this](int place) {
    std::string damage = Texts(Join("clubs/ranks/", place)).back();
    std::erase(damage, ',');
    return std::stoll(damage);
  };
  EXPECT_GT(done(0), done(1));
  EXPECT_THAT(Texts("clubs/ownRow"), Contains("You are in no club."));
  EXPECT_FALSE(IsShown("clubs/ownRow/ownMark"));  // only beside the player's name
}

TEST_F(WorldBossTest, ABoughtStrengthStays) {
  Tap("buyBuffBtn");
  Tap("buff 1/buffCost");
  Tap("OKBtn");
  EXPECT_THAT(Texts("buff 1/buffEffect"), ElementsAre("+5%"));
  SignInAgain();
  Open(panels::WorldBossBuffUIpanel);
  EXPECT_THAT(Texts("buff 1/buffEffect"), ElementsAre("+5%"));
}

TEST_F(WorldBossTest, StrengthsStandInTheOrderOfTheirKinds) {
  constexpr int32_t kFirstLevel = 101, kNotBought = 200, kLastLevel = 405,
                    kUnknown = 9999;  // of kinds 1, 2 and 4
  // Given as 405, 101, 200 and 9999, they come back as 101, 200 and 405: sorted, and without the
  // unknown id.
  const auto buffs = BossBuffsOf(std::vector{kLastLevel, kFirstLevel, kNotBought, kUnknown});
  TakeErrors();
  ASSERT_EQ(buffs.size(), 3u);
  EXPECT_EQ(buffs[0].id, kFirstLevel);
  // Level 1 leads on to level 2, while the last level answers 0 because nothing follows it.
  EXPECT_EQ(buffs[0].nextLevel, 2);
  EXPECT_EQ(buffs[0].price, Cost(EItemType::Silver, 0, 16000));
  EXPECT_EQ(buffs[2].nextLevel, 0);
}

}  // namespace
}  // namespace game::world_boss
