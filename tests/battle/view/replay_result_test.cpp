/*
 * Checks how a replay tells whether it was won and whether a result is still to come. Both answers
 * depend on shared state, so each test fills that first, then calls PrepareFight and asks last.
 */
#include "battle/view/replay_result.h"

#include "data/campaign/battle_field_data_center.h"
#include "data/cross_alliance/cross_alliance_data_center.h"
#include "data/pvp/pvp_data_center.h"
#include "enums/battle.h"
#include "enums/modes.h"
#include "protocol/crossmine.h"
#include "protocol/ornament.h"
#include "protocol/war.h"
#include "support/game_test.h"

namespace game::replay {
namespace {

class ReplayResultTest : public GameTest {};

TEST_F(ReplayResultTest, AReportOfTheAlliancesTellsWhoWon) {
  using enum EmBattleResultStatus;
  const auto report = MakeShared<CrossMineReportData>();
  report->combatBackKey = "fort";
  CrossAllianceState& alliance = CrossAllianceDataCenter::State();
  alliance.crossAllianceWarReportList = {report};
  const auto won = [&](EmBattleResultStatus status, const char* watched = "") {
    PvpDataCenter::State().pvpBattleResult = MakeShared<GC_Grab_Result_Msg>();
    PvpDataCenter::State().pvpBattleResult->status = static_cast<int32_t>(status);
    PrepareFight({.report = watched});
    return IsWonReplay();
  };
  EXPECT_TRUE(won(CROSS_MINE_SUCC));
  EXPECT_FALSE(won(CROSS_MINE_FAI));
  EXPECT_FALSE(won(CROSS_MINE_SUCC, "fort"));
  // The list shares this report, so the change is seen there. From here on the report and the
  // status contradict each other, which shows that the report decides when one is watched.
  report->isWin = 1;
  EXPECT_TRUE(won(CROSS_MINE_FAI, "fort"));
  EXPECT_FALSE(won(CROSS_MINE_SUCC, "lost report"));
}

TEST_F(ReplayResultTest, TheLastStagesResultIsNotTakenForThatOfADuel) {
  // A message left over from a campaign stage; the duel must go on waiting for its own.
  BattleFieldDataCenter::State().battleJieSuanMsg = MakeShared<GC_War_End_Msg>();
  PrepareFight({.type = BattleType::ARENANEW_BATTLE});
  EXPECT_TRUE(IsResultAwaited());
}

}  // namespace
}  // namespace game::replay
