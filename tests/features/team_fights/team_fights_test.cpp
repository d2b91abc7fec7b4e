/*
 * Checks fights in teams, from forming or finding a team to the victory and the draw of its boxes.
 * The fixture opens the panel of today's first level, so the tests start there unless they open
 * another. Some play through the flow with taps, while others feed in a server message, a refusal
 * or a long wait to see how the client recovers. What is shown on the panels is compared with the
 * shared state of the team data.
 */
#include "tables/rows/team_fights.h"
#include "data/heroes/hero_queries.h"
#include "data/team_fights/team_fighting_data_center.h"
#include "enums/game_flow.h"
#include "features/team_fights/light.h"
#include "panels/FbJieSuanUIpanel.h"
#include "panels/TalkPanel.h"
#include "protocol/war.h"
#include "shell/texts.h"
#include "support/scene_test.h"

namespace game::team_fights {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::StartsWith;
using Teams = TeamFightingDataCenter;

TEST(RunningLight, StopsAtItsBoxOnceItHasRunForAWhile) {
  for (const int target : {0, 4}) {
    RunningLight light(6, target);
    float time = 0;
    // The limit of 10 seconds keeps the test from hanging if the light never stops; the check for
    // less than 4 then fails.
    for (; !light.Done() && time < 10; time += 0.02f) light.Advance(0.02f);
    EXPECT_EQ(light.place(), target);
    EXPECT_GT(time, 3);
    EXPECT_LT(time, 4);
  }
}

class TeamFightsTest : public SceneTest {
 protected:
  TeamFightsTest() : SceneTest("veteran") {
    Open("City/TeamFightingInstancePanel", {Teams::FirstLevelToday().teamType});
  }

  void ChooseAHero() {
    Tap("hero1/addBtn");
    Tap("heroListGrid/0/chooseBtn");
    EXPECT_TRUE(IsShown("hero1/portrait"));
  }
  // Reports a victory with ten hearts left.
  void Win() {
    // The fight has to be reached first, because the report takes its wave from the game state,
    // which is set by then.
    Until(GameState::GS_TEAMFIGHTING_PVE);
    WarReportInfo report;
    report.waveId = GameStateManager::Instance().WaveID;
    WarCGMessage::CG_War_Report(10, "", 0, 0, 0, 0, 0, 0, report, {}, {}, {}, {}, {});
    Settle();
  }
};

TEST_F(TeamFightsTest, ATeamThatIsFormedWinsAndDrawsItsBoxes) {
  Tap("form");
  // Being ready without a hero is refused with a text, and the same button works once one is
  // chosen.
  Tap("member1/prepareBtn");
  EXPECT_THAT(Texts(), Contains("Choose at least one hero first."));
  ChooseAHero();
  Tap("member1/prepareBtn");
  ASSERT_TRUE(Teams::IsInShownTeam());
  Tap("inviteWorld");  // one has come by himself
  EXPECT_EQ(Teams::State().showTeamDataMsg->memberList->size(), 3);
  Tap("startBtn");
  Win();
  ASSERT_TRUE(IsOpen(panels::FbJieSuanUIpanel));
  EXPECT_THAT(Texts("winPanel"), Contains(Join(TextOf(Teams::FirstLevelToday().teamNameId1), " · ",
                                               TextOf(Teams::FirstLevelToday().teamNameId2))));
  ASSERT_TRUE(Teams::HasDraw());
  // A single frame of 3600 seconds: the way to the result must survive a huge step of time.
  Frames(1, 3600);  // the device slept during the victory
  Pass(5);
  EXPECT_TRUE(IsShown("drawAwardBtn"));
  // As long as a draw is open, the result offers neither another fight nor the way back.
  for (const char* other : {"refightBtn", "backBtn"}) EXPECT_FALSE(IsShown(other)) << other;
  Open("City/TeamFightingDrawPanel");
  // The prize is looked for before and after the draw, so finding it later proves that the draw
  // has revealed it.
  EXPECT_THAT(Texts("boxGrid"), testing::Not(Contains(testing::HasSubstr("Everglow"))));
  Tap("drawBtn");
  Pass(5);
  EXPECT_THAT(Texts("boxGrid"), Contains(testing::HasSubstr("Everglow")));
  Tap("returnBtn");
  Until(GameState::GS_CITY);
  SignInAgain();
  EXPECT_EQ(Teams::State().CurDrawCount, 2);
  Open("City/TeamFightingMainPanel");
  EXPECT_EQ(Teams::GetOpenNewLevelByType(Teams::FirstLevelToday().teamType), 1);
}

TEST_F(TeamFightsTest, WhoeverGoesToTheFightTakesTheWholeTeamAlong) {
  constexpr int32_t kFirstWatch = 101, kWaveOfPatrol = 10301;
  Open("City/TeamFightingTeamPanel", {kFirstWatch, true});
  // The panel was opened for level 101, but the team belongs to 201. The wave must follow the
  // team's data, or the player would land in a different fight from the others.
  Answer("GC_Show_Team_Data", R"({"teamId": 7, "modelId": 201, "memberList": []})");  // of a patrol
  // The player has pressed nothing: the server's message alone takes him into the fight.
  Answer("GC_Check_Fight");
  EXPECT_EQ(Teams::State().CurBattleId, kWaveOfPatrol);
  Until(GameState::GS_TEAMFIGHTING_PVE);
  EXPECT_EQ(GameStateManager::Instance().WaveID, kWaveOfPatrol);
}

TEST_F(TeamFightsTest, AMatchedPlayerJoinsTwoOthers) {
  Tap("match");
  Pass(16);
  Settle();
  ASSERT_TRUE(IsOpen("City/TeamFightingTeamPanel"));
  EXPECT_FALSE(IsShown("member1/prepareBtn"));
  EXPECT_THAT(Texts("member1/labelName"), ElementsAre(StartsWith("S3."))) << "his server";
  EXPECT_THAT(Texts("member1/memberState"), ElementsAre("Leader"));
  EXPECT_THAT(Texts("member2/memberState"), ElementsAre("Ready"));
  Tap("hero1/addBtn");
  Tap("heroListGrid/0/chooseBtn");
  // The two others hold the first places, so the player gets ready in the third.
  Tap("member3/prepareBtn");
  EXPECT_TRUE(Teams::IsInShownTeam());
}

TEST_F(TeamFightsTest, ARefusedSearchEnds) {
  Serve(Serving::Refusing);
  Tap("match");
  Settle();
  EXPECT_FALSE(IsOpen("City/TeamFightingTimePanel"));
}

TEST_F(TeamFightsTest, AnInvitationInTheChatLeadsToItsTeam) {
  Open("City/TeamFightingMainPanel");
  Close("City/TeamFightingMainPanel");
  Open(panels::TalkPanel);
  Tap("teamTab");
  Pass(1);
  Tap("grid/0/lblTeamJoinIn");
  ASSERT_TRUE(IsOpen("City/TeamFightingTeamPanel"));
  EXPECT_EQ(Teams::State().showTeamDataMsg->memberList->size(), 2);
}

TEST_F(TeamFightsTest, ATeamThatHasBrokenUpIsLeft) {
  Tap("form");
  ChooseAHero();
  Tap("member1/prepareBtn");
  ASSERT_TRUE(Teams::IsInShownTeam());
  // The team breaks up while its panel is open; the client finds out during the seconds after this
  // jump.
  LetHoursPass(1);
  Pass(6);
  Settle();
  EXPECT_FALSE(IsOpen("City/TeamFightingTeamPanel"));
  EXPECT_THAT(Texts(), Contains("The team has waited too long and broken up."));
}

TEST_F(TeamFightsTest, WhoeverComesBackToABrokenUpTeamCanFormAnotherAtOnce) {
  Open("City/TeamFightingMainPanel");
  Tap("kinds/0/enterBtn");
  Tap("form");
  ChooseAHero();
  Tap("member1/prepareBtn");
  Close("City/TeamFightingTeamPanel");
  LetHoursPass(1);
  // The first tap merely finds that the old team is gone. The second has to lead to the panel
  // where a new one is formed.
  Tap("kinds/0/enterBtn");
  EXPECT_FALSE(IsOpen("City/TeamFightingTeamPanel"));
  Tap("kinds/0/enterBtn");
  EXPECT_TRUE(IsOpen("City/TeamFightingInstancePanel"));
}

TEST_F(TeamFightsTest, ALentHeroIsMarkedInHisPlace) {
  // Set on the client's heroes before the team is formed, so the mark is there when the hero is
  // put in his place.
  for (const auto& hero : HeroQueries::GetAllHero()) hero->heroServerData->isTrial = 1;
  Tap("form");
  ChooseAHero();
  EXPECT_TRUE(IsShown("hero1/trialHeroFlag"));
}

TEST_F(TeamFightsTest, AfterARefusalThePlayerCanBeReadyAgain) {
  Tap("form");
  ChooseAHero();
  // A refused request must not leave the player half ready or the button blocked.
  Serve(Serving::Refusing);
  Tap("member1/prepareBtn");
  Serve(Serving::Usual);
  Tap("member1/prepareBtn");
  EXPECT_TRUE(Teams::IsInShownTeam());
}

}  // namespace
}  // namespace game::team_fights
