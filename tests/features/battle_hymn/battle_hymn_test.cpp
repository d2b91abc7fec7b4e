/*
 * Plays the hymn from its panel: verses are fought, their boxes opened, old fights watched, and
 * requests refused by the server on purpose. The fixture signs in and opens the panel, and a test
 * that starts a fight then waits through it until the city is back. The tests at the end check the
 * rules for goals and pages directly, without a panel.
 */
#include "enums/game_flow.h"
#include "features/battle_hymn/rules.h"
#include "panels/CommonRewardPanel.h"
#include "panels/LostBattleHymnTaskPanel.h"
#include "panels/UILostBattleHymnDetailPanel.h"
#include "panels/UILostBattleHymnPanel.h"
#include "support/duel_test.h"

namespace game::battle_hymn {
namespace {

using testing::ElementsAre;

class BattleHymnTest : public DuelTest {
 protected:
  BattleHymnTest() : DuelTest("veteran") { Open(panels::UILostBattleHymnPanel); }

  // These fights cannot be skipped.
  void WatchToTheEnd() {
    // The fight has to be reached before its end is looked for. The loop then allows 600 times 30
    // frames, and the way back to the city is awaited before a test goes on.
    Until(GameState::GS_BATTLE_PVP);
    for (int i = 0; i < 600 && !IsOpen(panels::PVPJiesuanUIPanel); ++i) Frames(30);
    ASSERT_TRUE(IsOpen(panels::PVPJiesuanUIPanel));
    Pass(7);
    Tap("okBtn");
    Until(GameState::GS_CITY);
    Settle();
  }
};

TEST_F(BattleHymnTest, AWonVerseLeavesItsBoxAndOpensTheNextMovement) {
  Tap("page1/verse4");
  Tap("fightBtn");
  Tap("fightFomationBtn");
  WatchToTheEnd();
  ASSERT_TRUE(IsOpen(panels::UILostBattleHymnDetailPanel));
  Tap("chest");
  Pass(3);
  Settle();
  EXPECT_TRUE(IsOpen(panels::CommonRewardPanel));
  Close(panels::CommonRewardPanel);
  Close(panels::UILostBattleHymnDetailPanel);
  EXPECT_EQ(Hymn::State().CurrentLevelID, 5);

  // Signing in anew has the progress loaded again, so what follows cannot come from what the
  // panels still remembered.
  SignInAgain();
  Open(panels::UILostBattleHymnPanel);
  EXPECT_THAT(Texts("chapterLabel"), ElementsAre("Second Movement: The Lantern Round"));
  EXPECT_THAT(Texts("levelNumLabel"), ElementsAre("4/11"));
  Tap("previous");
  Pass(1);
  EXPECT_TRUE(IsShown("page2/verse3/boxDot"));  // that one still waits
  EXPECT_FALSE(IsShown("page2/verse4/boxDot"));
}

TEST_F(BattleHymnTest, ARefusedFightIsForgotten) {
  Tap("page1/verse4");
  Tap("fightBtn");
  // Refusing is switched on only for the request that starts the fight, and the usual service
  // returns before the state is read.
  Serve(Serving::Refusing);
  Tap("fightFomationBtn");
  Serve(Serving::Usual);
  EXPECT_EQ(Hymn::State().foughtLevel, 0);
}

TEST_F(BattleHymnTest, ARefusedBoxGoesDarkAndCanBeOpenedAgain) {
  Tap("page1/verse3");
  Serve(Serving::Refusing);
  Tap("chest");
  // The effect starts with the tap, before the answer is known, so a refusal has to take it back.
  EXPECT_TRUE(IsShown("boxOpenEffect"));
  Pass(3);
  Settle();
  Serve(Serving::Usual);
  EXPECT_FALSE(IsShown("boxOpenEffect"));
  Tap("chest");
  Pass(3);
  Settle();
  EXPECT_TRUE(IsOpen(panels::CommonRewardPanel));
}

// The replay takes the same way as a fight, and afterwards the player must be back at the hymn.
TEST_F(BattleHymnTest, OldFightsCanBeWatched) {
  constexpr int32_t kWonVerse = 2;
  Open(panels::LostBattleHymnTaskPanel, {kWonVerse});
  Tap("reports/0/replay");
  WatchToTheEnd();
  EXPECT_TRUE(IsOpen(panels::UILostBattleHymnPanel));
}

TEST(HymnRules, TheNextGoalIsTheFirstThatIsHigher) {
  // A goal that has just been reached no longer counts: 4 wins aim at 5, but 5 wins already aim at
  // 10. Beyond the highest goal the last icon stays, as with 25, and empty lists give 0.
  const std::pair<int32_t, int32_t> cases[] = {{4, 7}, {5, 8}, {10, 9}, {25, 9}};
  for (const auto& [won, icon] : cases) EXPECT_EQ(NextGoalIcon(won, "5|10|20", "7|8|9"), icon);
  EXPECT_EQ(NextGoalIcon(3, "", ""), 0);
}

TEST(HymnRules, ArrowsTellWhyThereIsNoOtherPage) {
  // Pages count from 0, so page 1 is the last of two. Going on from there depends on whether all
  // movements have been written: if not, the next one is merely not reached yet.
  constexpr int32_t kBack = -1, kOn = 1, kPages = 2;
  EXPECT_EQ(TurnFrom(0, kBack, kPages, false), Turn::IsFirst);
  EXPECT_EQ(TurnFrom(0, kOn, kPages, false), Turn::Goes);
  EXPECT_EQ(TurnFrom(1, kOn, kPages, false), Turn::NotReached);
  EXPECT_EQ(TurnFrom(1, kOn, kPages, /*all_written=*/true), Turn::IsLast);
}

}  // namespace
}  // namespace game::battle_hymn
