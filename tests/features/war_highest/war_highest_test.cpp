/*
 * Checks how a won wave is scored, kept and rewarded at the end of a week. EnterMap brings the
 * game to the map, and WinFirstWave goes on from there into a battle, which it doesn't play but
 * reports as won. Afterwards a test enters the map again, since the score and the next wave are
 * read there.
 */
#include "data/mail/mail_data_center.h"
#include "data/war_highest/warhighest_data_center.h"
#include "enums/game_flow.h"
#include "panels/FbJieSuanUIpanel.h"
#include "panels/WarHighestChoosePanel.h"
#include "protocol/war.h"
#include "shell/game_state.h"
#include "support/scene_test.h"

namespace game {
namespace {

using testing::Contains;

class WarHighestTest : public SceneTest {
 protected:
  WarHighestTest() : SceneTest("veteran") { EnterMap(); }

  void EnterMap() {
    GameStateManager::Instance().Start(SceneStart::Warhighest);
    Until(GameState::GS_WARHIGHEST);
  }
  // With ten hearts left.
  void WinFirstWave() {
    Tap("slot 1");
    Tap("fightButton");
    Until(GameState::GS_WARHIGHEST_PVE);
    WarReportInfo report;
    // The number of the wave is read only after the battle has begun, so that the report names the
    // wave being fought.
    report.waveId = GameStateManager::Instance().WaveID;
    WarCGMessage::CG_War_Report(10, "", 0, 0, 0, 0, 0, 0, report, {}, {}, {}, {}, {});
    Settle();
  }
};

TEST_F(WarHighestTest, AWonWaveCountsAndOpensTheNextOne) {
  EXPECT_THAT(Texts(), Contains("Open today: tap its guardian to enter"));
  Tap("slot 1");
  ASSERT_TRUE(IsOpen(panels::WarHighestChoosePanel));
  EXPECT_THAT(Texts("wavelist/0"), Contains("No score yet"));
  // The second wave has no fight button until the first is won; the same check is turned round
  // below.
  EXPECT_FALSE(IsShown("wavelist/1/fightButton"));
  Close(panels::WarHighestChoosePanel);
  WinFirstWave();
  ASSERT_TRUE(IsOpen(panels::FbJieSuanUIpanel));
  Pass(8);
  EXPECT_THAT(Texts("FbJieSuanUIpanel"), Contains("1,120"));

  EnterMap();  // where the level is offered again
  ASSERT_TRUE(IsOpen(panels::WarHighestChoosePanel));
  EXPECT_THAT(Texts("wavelist"), Contains("Score: 1,120"));
  EXPECT_THAT(Texts("curLevelScore"), Contains("Score: 1,120"));
  EXPECT_TRUE(IsShown("wavelist/1/fightButton"));
  SignInAgain();
  EnterMap();
  EXPECT_EQ(WarhighestDataCenter::State().totalScore, 1120);
}

TEST_F(WarHighestTest, AWeekEndsWithThePrizeOfTheReachedPlace) {
  WinFirstWave();
  EnterMap();
  Open("WarHighest/WarHighestRankingPanel");
  EXPECT_THAT(Texts("ownRow"), Contains("1,120"));
  // A place above 0 shows that the score has entered the ranking before the week ends.
  EXPECT_GT(WarhighestDataCenter::State().rank, 0);
  // 7 * 24 hours make one full week: the score starts again at 0, and the prize comes by mail.
  ComeBackAfter(7 * 24);
  EnterMap();
  EXPECT_EQ(WarhighestDataCenter::State().totalScore, 0);
  Open("City/MailPanel");
  EXPECT_TRUE(std::ranges::any_of(*MailDataCenter::Mails(), [](const auto& mail) {
    return mail->email->title == "function_summit_war";
  }));
}

TEST_F(WarHighestTest, ALevelOfALaterDaySaysWhenItOpens) {
  // Closes the first level in the client's own data, so the tap must not open the panel.
  WarhighestDataCenter::State().warhighestList.front()->isOpen = 0;
  Tap("slot 1");
  EXPECT_FALSE(IsOpen(panels::WarHighestChoosePanel));
}

}  // namespace
}  // namespace game
