/*
 * Chooses the screen that ends a replay and tells whether the fight counts as won, both from the
 * state that the data centers of the modes hold. ShowResultOfReplay takes the choice of
 * ResultOfReplay, replaces it if its panel does not exist, and opens it. Choosing is not free of
 * effects: it can store a plain result or use up the war message, so it should run once for each
 * end.
 */
#include "battle/view/replay_result.h"

#include <algorithm>

#include "core/deadline.h"
#include "data/campaign/battle_field_data_center.h"
#include "data/cross_alliance/cross_alliance_data_center.h"
#include "data/cross_arena/cross_arena_data_center.h"
#include "data/feedback/feedback_data_center.h"
#include "data/pvp/battle_result.h"
#include "data/pvp/pvp_data_center.h"
#include "data/role/role_data_center.h"
#include "data/role/role_screens.h"
#include "data/world_boss/world_boss_data_center.h"
#include "data/year_boss/hit_plannner_data_center.h"
#include "enums/game_flow.h"
#include "enums/guide.h"
#include "enums/modes.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_manager.h"
#include "panels/CrossArenaBattlePopupPanel.h"
#include "panels/DoubleTowerBattleResultPanel.h"
#include "panels/FbJieSuanUIpanel.h"
#include "panels/OperationHitPlannnerResultPanel.h"
#include "panels/PVPJiesuanUIPanel.h"
#include "panels/PvpAirfightResultPanel.h"
#include "panels/UICrossAllianceBattleJiesuanPanel.h"
#include "panels/WorldBossResultPanel.h"
#include "protocol/crossmine.h"
#include "protocol/ornament.h"
#include "protocol/war.h"
#include "shell/game_state.h"
#include "shell/guide.h"

namespace game::replay {
namespace {

constexpr int32_t kResultOfGround = 1;  // the mode of the cross arena's pop-up

bool IsOfAlliances(const GC_Grab_Result_Msg& result) {
  const EmBattleResultStatus status{result.status};
  return status == EmBattleResultStatus::CROSS_MINE_SUCC || status == EmBattleResultStatus::CROSS_MINE_FAI;
}

// The report that is being watched; null if there is none.
Shared<CrossMineReportData> WatchedReport() {
  const CrossAllianceState& state = CrossAllianceDataCenter::State();
  // Reports are matched by the key of the fight that is being watched.
  const auto report = std::ranges::find(state.crossAllianceWarReportList, CurrentFight().report,
                                        [](const auto& each) { return each->combatBackKey; });
  return report == state.crossAllianceWarReportList.end() ? nullptr : *report;
}

Args AllianceReport() {
  // A watched report that is no longer in the list is passed on as null. Outside a report the
  // first entry of the fort's list is taken, and without one the panel gets no arguments.
  if (CurrentFight().IsReport()) return {WatchedReport()};
  const auto& fort = CrossAllianceDataCenter::State().occupyStrongholdWarReports;
  return fort && fort->crossMineReportList && !fort->crossMineReportList->empty()
             ? Args{fort->crossMineReportList->front()}
             : Args();
}

// A fight without a result of its own is shown by who won it.
Shared<GC_Grab_Result_Msg> PlainResult() {
  using enum EmBattleResultStatus;
  const auto result = MakeShared<GC_Grab_Result_Msg>();
  result->status = static_cast<int32_t>(PvpDataCenter::State().result == 1 ? REWARD_STATUS_PVPREPORT_SUCCESS
                                                                           : REWARD_STATUS_PVPREPORT_FAIL);
  return result;
}

ResultScreen CommonResult() {
  PvpState& fight = PvpDataCenter::State();
  // The panel gets no arguments, so the result is left in the shared state. One that is already
  // there stays. Once a plain one is stored, IsResultAwaited gives false and IsWonReplay goes by
  // its status.
  if (!fight.pvpBattleResult) fight.pvpBattleResult = PlainResult();
  return {panels::PVPJiesuanUIPanel, {}};
}

}  // namespace

bool IsWonReplay() {
  const PvpState& fight = PvpDataCenter::State();
  // Without a stored result only the plain outcome counts, where 1 means won.
  if (!fight.pvpBattleResult) return fight.result == 1;
  const EmBattleResultStatus status{fight.pvpBattleResult->status};
  if (!IsOfAlliances(*fight.pvpBattleResult)) return IsCelebrated(status);
  // The alliance status decides only outside a report. For a report its own isWin does, and a
  // report that cannot be found counts as lost.
  if (!CurrentFight().IsReport()) return status == EmBattleResultStatus::CROSS_MINE_SUCC;
  const auto report = WatchedReport();
  return report && report->isWin == 1;
}

// True just when no report is watched and ResultOfReplay would run through to its last line. A
// case added there needs its counterpart here, or the wait goes on for a result that is not
// needed.
bool IsResultAwaited() {
  const PvpState& fight = PvpDataCenter::State();
  const bool in_mode = PvpDataCenter::pvpType() == EmPVPType::CrossArena || PvpDataCenter::IsDoubleTower() ||
                       PvpDataCenter::IsAirfight() ||
                       GameStateManager::Instance().IsIn(GameState::GS_CLUB_PVP);
  return !CurrentFight().IsReport() && !in_mode && !fight.pvpBattleResult &&
         !WorldBossDataCenter::State().result && !HitPlannnerDataCenter::State().result &&
         !BattleFieldDataCenter::State().battleJieSuanMsg;
}

ResultScreen ResultOfReplay() {
  PvpState& fight = PvpDataCenter::State();
  // The order decides when several states are set: the modes come before any stored result, and
  // the stored result before those of the world boss, the hit planner and the war.
  if (PvpDataCenter::pvpType() == EmPVPType::CrossArena) {
    return {panels::CrossArenaBattlePopupPanel,
            {kResultOfGround, CrossArenaDataCenter::State().curGroundIndex}};
  }
  if (PvpDataCenter::IsDoubleTower()) return {panels::DoubleTowerBattleResultPanel, {}};
  if (PvpDataCenter::IsAirfight()) return {panels::PvpAirfightResultPanel, {}};
  if (GameStateManager::Instance().IsIn(GameState::GS_CLUB_PVP)) return CommonResult();
  if (fight.pvpBattleResult) {
    if (!IsOfAlliances(*fight.pvpBattleResult)) return CommonResult();
    return {panels::UICrossAllianceBattleJiesuanPanel, AllianceReport()};
  }
  if (WorldBossDataCenter::State().result) return {panels::WorldBossResultPanel, {}};
  if (HitPlannnerDataCenter::State().result) return {panels::OperationHitPlannnerResultPanel, {}};
  if (auto& war = BattleFieldDataCenter::State().battleJieSuanMsg) {
    // Takes the message out of the state, so that it is shown once. A second call would pass this
    // case and end in the common result.
    return {panels::FbJieSuanUIpanel, {std::exchange(war, nullptr)}};
  }
  LogInfo("PVP Battle End has no result.");
  return CommonResult();
}

// Such a fight always has a result, so the server wants to hear of it.
static void ReportMissingResult() {
  // Only a world boss fight that ended without its result gets past this line.
  if (PvpDataCenter::pvpType() != EmPVPType::WorldBoss || WorldBossDataCenter::State().result) return;
  FeedbackDataCenter::OnLinePatchLogMethod(
      {"WorldBoss no result Log : roleKey: ", Join(RoleDataCenter::Info().roleKey),
       "serverId: ", Join(RolePort::Get().ServerId()), "time: ", Join(ServerNow())});
}

void ShowResultOfReplay() {
  ReportMissingResult();
  ResultScreen screen = ResultOfReplay();
  // A panel may exist as a class or as a script; only if both are missing does the common screen
  // step in. It then shows no more than the stored or plain result.
  if (!PanelClasses::Find(screen.panel) && !PanelClasses::FindScript(screen.panel)) screen = CommonResult();
  // Asked after the replacement, so a screen that had to give way to the common one also counts as
  // common.
  const bool is_common = screen.panel == panels::PVPJiesuanUIPanel;
  ManagerOf(screen.panel).OpenPanel(screen.panel, screen.args);
  if (is_common && !GameStateManager::Instance().IsIn(GameState::GS_CLUB_PVP)) {
    // The guide hears of the end only after the panel has been asked to open, and not in the
    // club's fights.
    BeginnersGuideLogic::ProcessEvent(EmGuideEvent::BattleAccount);
  }
}

}  // namespace game::replay
