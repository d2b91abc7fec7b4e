/*
 * Checks the weekly summit levels, the waves they share, and which of two stores receives the
 * result of a war. The fixture loads the hero tables from which the levels' hero lists are built.
 * Tests send the server's messages and read the static stores; the last one also switches the
 * global game state.
 */
#include "data/team_fights/team_fighting_data_center.h"
#include "data/war_highest/warhighest_data_center.h"
#include "enums/game_flow.h"
#include "protocol/war.h"
#include "shell/game_state.h"
#include "support/mode_test.h"

namespace game {
namespace {

using testing::ElementsAre;

struct SummitWarTest : ModeTest {
  using Team = TeamFightingDataCenter;
  using Highest = WarhighestDataCenter;

  SummitWarTest() {
    // Hero 11 is named here but absent from the other two tables, so a list of three comes out
    // with two.
    Tables({{"WarhighestHeroIDTemplateVO", "ID,heroID1,heroID2,heroID3\n1,20,11,10\n"},
            {"GuideHeroTemplateVO", "heroID,lv,tier\n10,30,2\n20,40,3\n"},
            {"HeroSkillTemplateVO", "heroID\n10\n20\n"}});
  }
};

TEST_F(SummitWarTest, TheWeeksLevelsReplacePlaceholdersThatCannotBeEntered) {
  // Before the server answers, seven placeholders are shown, but looking one up gives null.
  EXPECT_EQ(Highest::LevelsToShow().size(), 7u);
  EXPECT_FALSE(Highest::GetWarhighestLevelDataByIndex(1));
  Receive<GC_WarHighest_Enter_Msg>([](auto& msg) {
    WarhighestBean& level = Add(msg.warhighestList);
    level.levelId = 5;
    level.heroId = 1;
  });
  EXPECT_EQ(Highest::LevelsToShow().size(), 1u);
  EXPECT_EQ(Highest::GetHerolist(5)->size(), 2u) << "hero 11 has no rows";
  // The hero comes first and the level second; level 6 was never sent.
  EXPECT_EQ(Highest::GetHeroBean(10, 5)->lv, 30);
  EXPECT_FALSE(Highest::GetHeroBean(10, 6));
}

TEST_F(SummitWarTest, AWaveUpdateReachesEveryLevelThatHoldsTheWave) {
  for (const int32_t level : {1, 2}) {
    Receive<GC_WarHighest_Wave_Msg>([&](auto& msg) {
      msg.levelId = level;
      Add(msg.warhighestWaveList).waveId = 70;
    });
  }
  Receive<GC_WarHighest_Wave_Update_Msg>([](auto& msg) {
    // No level holds wave 71. It has to be ignored and not added, which is why exactly one wave is
    // expected below.
    for (const int32_t id : {70, 71}) {
      WarhighestWaveBean& wave = Add(msg.warhighestWave);
      wave.waveId = wave.score = id;
    }
  });
  for (const int32_t level : {1, 2}) {
    EXPECT_THAT(*Highest::GetCurLevelWaveInfo(level),
                ElementsAre(testing::Truly([](const auto& wave) { return wave->score == 70; })));
  }
}

TEST_F(SummitWarTest, AResultGoesToTheModeThatIsPlayed) {
  GameStateManager& game = GameStateManager::Instance();
  // The game state is shared by all tests of the program, so it is put back at the end. The checks
  // between do not stop the test, so that line is reached even if they fail.
  const GameState before = game.GetCurState();
  game.SetCurState(GameState::GS_WARHIGHEST_PVE);
  // The same empty message is sent in both states, and only the state decides which store takes
  // it.
  Receive<GC_War_End_Msg>();
  EXPECT_EQ(Highest::State().warEndmsg->star, 3) << "its results always show all stars";
  EXPECT_FALSE(Team::State().warEndMsg);
  game.SetCurState(GameState::GS_TEAMFIGHTING_PVE);
  Receive<GC_War_End_Msg>();
  EXPECT_EQ(Team::State().warEndMsg->star, 0);
  game.SetCurState(before);
}

}  // namespace
}  // namespace game
