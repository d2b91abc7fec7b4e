/*
 * Checks how the result of a fight between players is judged and shown: whether it is celebrated,
 * which texts and marks appear, and which pages of advice follow a defeat. The panel takes its
 * input from shared state, so a test first fills the data centers or calls PrepareFight, then
 * opens it through ShowResult and reads the texts. The last two tests call FailurePages directly,
 * without a panel.
 */
#include "data/arena/arena_new_data_center.h"
#include "data/infinite_tower/infinite_tower_data_center.h"
#include "data/pvp/battle_result.h"
#include "data/pvp/pvp_data_center.h"
#include "engine/base/random.h"
#include "enums/battle.h"
#include "enums/game_flow.h"
#include "enums/modes.h"
#include "features/results/failure_pages.h"
#include "panels/PVPJiesuanUIPanel.h"
#include "protocol/arenanew.h"
#include "protocol/ornament.h"
#include "shell/game_state.h"
#include "support/game_test.h"
#include "tables/rows/results.h"

namespace game::results {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::Not;

class PvpResultTest : public GameTest {
 protected:
  // Stores the message before the panel opens, since the status reaches the panel through
  // PvpDataCenter and not through the arguments of Open.
  void ShowResult(EmBattleResultStatus status) {
    const auto result = MakeShared<GC_Grab_Result_Msg>();
    result->status = static_cast<int32_t>(status);
    PvpDataCenter::State().pvpBattleResult = result;
    Open(panels::PVPJiesuanUIPanel, {true});
  }
};

TEST_F(PvpResultTest, CelebratesByStatusAndByWhatTheReportsListTold) {
  using enum EmBattleResultStatus;
  // An empty told leaves the verdict to the status. Where the list of reports did tell the
  // outcome, that wins: CROSS_ALLSTAR_SCORE_FAI with true is celebrated, CROSS_ALLSTAR_CHA_SUCC
  // with false is not.
  const struct {
    EmBattleResultStatus status;
    std::optional<bool> told;
    bool celebrated;
  } kCases[] = {{Arena_Success, {}, true},
                {Arena_Fail, {}, false},
                {OrnamentPick_OneKeyPick_Success, {}, false},
                {AllStarFailed, {}, true},
                {CROSS_ALLSTAR_SCORE_FAI, true, true},
                {CROSS_ALLSTAR_CHA_SUCC, false, false}};
  for (const auto& each : kCases) {
    // IsCelebrated gets nothing but the status, so isWon has to be in the prepared fight before
    // the call.
    PrepareFight({.report = "1", .isWon = each.told});
    EXPECT_EQ(IsCelebrated(each.status), each.celebrated) << static_cast<int>(each.status);
  }
}

TEST_F(PvpResultTest, ADefeatOffersWaysAndTipsAndLeadsBack) {
  ShowResult(EmBattleResultStatus::REWARD_STATUS_PVPREPORT_FAIL);
  EXPECT_THAT(Texts(), Contains("Train heroes"));
  // Turns from the page of ways to the page of tips, which is why the first text has to vanish.
  Tap("nextBtn");
  EXPECT_THAT(Texts(), Not(Contains("Train heroes")));
  Tap("okBtn");
  // Leaving also drops the stored result, so that it can't be taken for that of a later fight.
  EXPECT_FALSE(PvpDataCenter::State().pvpBattleResult);
  // The change of scene may still be under way or already be done; both count as having left.
  EXPECT_TRUE(GameStateManager::Instance().IsLoading() ||
              GameStateManager::Instance().IsIn(GameState::GS_CITY));
}

TEST_F(PvpResultTest, AVictoryThatMissesTheGoalOfItsFloorSaysSo) {
  InfiniteTowerDataCenter::State().challengeFloor = 1;
  // The status is Tower_Fail both times. The stored result tells a lost fight from a won one that
  // missed the goal, and the title changes with it.
  for (const bool won : {false, true}) {
    PvpDataCenter::State().result = won;
    ShowResult(EmBattleResultStatus::Tower_Fail);
    EXPECT_THAT(Texts("titleTips"), ElementsAre(won ? "Goal missed: Win and lose no more than 4 heroes."
                                                    : "Grow stronger, then come back."));
    Close(panels::PVPJiesuanUIPanel);
  }
  InfiniteTowerDataCenter::State().challengeFloor = 5;
  // The rounds of all duels are added up: 60 + 37 = 97, which is over the 90 allowed, though
  // neither duel is by itself. The result is still true from the last pass of the loop above.
  for (const int16_t rounds : {60, 37}) {
    const auto duel = PvpDataCenter::State().pvpBattleList->emplace_back(MakeShared<PVPBattleInfo>());
    duel->roundInfoList->emplace_back(MakeShared<PVPRoundInfo>())->round = rounds;
  }
  ShowResult(EmBattleResultStatus::Tower_Fail);
  EXPECT_THAT(Texts("titleTips"), ElementsAre("Goal missed: Win within 90 rounds. It took 97."));
}

TEST_F(PvpResultTest, ALostFightThatIsCelebratedStillCrownsTheOther) {
  ShowResult(EmBattleResultStatus::AllStarFailed);
  // The panel follows the status, while the marks follow who really won, so the two may disagree.
  EXPECT_TRUE(IsShown("winPanel"));
  EXPECT_TRUE(IsShown("otherWinMark"));
  EXPECT_FALSE(IsShown("meWinMark"));
}

TEST_F(PvpResultTest, AFightBetweenTwoOthersIsNobodysDefeatHere) {
  PrepareFight({.report = "1"});
  // With two foreign names on the sides, a status of failure must not be shown to the player as a
  // defeat of their own.
  PvpDataCenter::State().leftInfo.name = "Ginger Candle";
  PvpDataCenter::State().rightInfo.name = "Fern Candle";
  ShowResult(EmBattleResultStatus::REWARD_STATUS_PVPREPORT_FAIL);
  EXPECT_THAT(Texts("winPanel"), Contains("Well fought"));
}

TEST_F(PvpResultTest, TheArenaTellsBothPlayersPoints) {
  const auto info = MakeShared<ArenanewBattleInfo>();
  // The change is the points after minus those before: 1215 - 1200 = +15 for the player on the
  // right, 1190 - 1200 = -10 for the other on the left.
  info->myBefoPoint = 1200, info->myAfterPoint = 1215;
  info->otherBefoPoint = 1200, info->otherAfterPoint = 1190;
  ArenaNewDataCenter::SyncChallengMsg(info);
  PrepareFight({.type = BattleType::ARENANEW_BATTLE});
  ShowResult(EmBattleResultStatus::ARENANEW_SUCCESS);
  Frames(60);
  EXPECT_THAT(Texts("arenaRightScoreChangeLab"), Contains("1,215 points (+15)"));
  EXPECT_THAT(Texts("arenaLeftScoreChangeLab"), Contains("1,190 points (-10)"));
}

TEST_F(PvpResultTest, ARuleSpeaksUpOnceOnAWave) {
  // A fixed seed makes the draw of tips the same on each run.
  Random random(1);
  constexpr int32_t kWave = 10107, kDefeats = 2, kTipOfTheRule = 9101;
  const auto pages = FailurePages(BattleType::MINERAL_BATTLE, kWave, kDefeats, random);
  // Page 0 holds the ways and page 1 the tips; the tip of the rule has to come first there.
  EXPECT_EQ(pages.at(1).failureList.front()->ID, kTipOfTheRule);
}

TEST_F(PvpResultTest, EveryKindOfBattleHasItsThreeWaysOrATip) {
  Random random(1);
  // Starts below zero and takes each number up to CROSSALLIANCE, whether or not it has an
  // enumerator, so an unknown type must get its three ways as well.
  for (int32_t type = -1; type <= static_cast<int32_t>(BattleType::CROSSALLIANCE); ++type) {
    const size_t ways = BattleType{type} == BattleType::WARHIGHEST_BATTLE ? 1 : 3;  // its heroes are lent
    EXPECT_EQ(FailurePages(BattleType{type}, 0, 0, random).front().failureList.size(), ways) << type;
  }
}

}  // namespace
}  // namespace game::results
