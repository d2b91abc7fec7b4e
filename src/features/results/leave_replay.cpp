/*
 * Brings the player from a replay's result back to where that kind of fight is found. Elite copies
 * and ornament fights have scenes of their own; other statuses are looked up in a table that names
 * a panel to open over the city. The panel is registered before the city starts, and each path
 * ends by resetting the battle type.
 */
#include "features/results/leave_replay.h"

#include <optional>

#include "data/all_star/cross_all_star_data_center.h"
#include "data/ornaments/ornament_data_center.h"
#include "data/role/role_data_center.h"
#include "framework/panels/panel_class.h"
#include "panels/AllStarChampionBattlePanel.h"
#include "panels/ArenaPanel_new.h"
#include "panels/ClimbEntercePanel.h"
#include "panels/ClubWorldBossUIPanel.h"
#include "panels/CrossServAllStarScorebattle_Battle.h"
#include "panels/CrossServAllStarScorebattle_Rank.h"
#include "panels/CrossServerAllStarEntranceUIpanel.h"
#include "panels/CrossServerAllStarExhibitionPanel.h"
#include "panels/CrossServerAllStarGroupPhaseWarSituationPanel.h"
#include "panels/CrossServerAllStarGuessMainPanel.h"
#include "panels/CrossServerAllStarQualifyingPanel.h"
#include "panels/MineralPanel.h"
#include "panels/UILostBattleHymnPanel.h"
#include "shell/game_state.h"
#include "tables/rows/ornaments.h"

namespace game::results {
namespace {

using enum EmBattleResultStatus;

// Where each kind of fight was started: the panel that opens in the city.
struct Origin {
  // Either status finds the row; the winning one also serves as its key in ArgumentsOf and
  // PanelOf.
  EmBattleResultStatus won, lost;
  std::string_view panel;
  // 0 means that no function is checked.
  int32_t function = 0;  // one that may be closed to the player meanwhile
  bool inAllStars = false;
};
// A new mode needs a row here, and an entry in ArgumentsOf if its panel takes arguments. A status
// without a row leads to the plain city.
constexpr Origin kOrigins[] = {
    {MINERAL_SUCCESS, MINERAL_FAILED, UIPanelDefine::MineralPanel, 181},
    {ARENANEW_SUCCESS, ARENANEW_FAIL, UIPanelDefine::ArenaPanel_new, 188},
    {ClimbTowerSuccess, ClimbTowerFailed, UIPanelDefine::ClimbEntercePanel, 192},
    {AllStarSuccess, AllStarFailed, UIPanelDefine::AllStarChampionBattlePanel},
    {LostBattleHymnSuccess, LostBattleHymnFailed, UIPanelDefine::UILostBattleHymnPanel, 201},
    {CLUB_BOSS_SUCCESS, CLUB_BOSS_FAILED, UIPanelDefine::ClubWorldBossUIPanel},
    {CROSS_ALLSTAR_ARENA_SUCC, CROSS_ALLSTAR_ARENA_FAI, UIPanelDefine::CrossServerAllStarQualifyingPanel, 0,
     true},
    {CROSS_ALLSTAR_SCORE_SUCC, CROSS_ALLSTAR_SCORE_FAI, UIPanelDefine::CrossServAllStarScorebattle_Battle, 0,
     true},
    {CROSS_ALLSTAR_GROUP_SUCC, CROSS_ALLSTAR_GROUP_FAI,
     UIPanelDefine::CrossServerAllStarGroupPhaseWarSituationPanel, 0, true},
    {CROSS_ALLSTAR_CHA_SUCC, CROSS_ALLSTAR_CHA_FAI, UIPanelDefine::CrossServerAllStarExhibitionPanel, 0,
     true},
    {CROSS_ALLSTAR_GUESS_SUCCESS, CROSS_ALLSTAR_GUESS_FAIL, UIPanelDefine::CrossServerAllStarGuessMainPanel,
     0, true},
};

// Takes the row's winning status, not the actual one, so a lost fight opens its panel with the
// same arguments as a won one.
Args ArgumentsOf(EmBattleResultStatus won) {
  if (won == MINERAL_SUCCESS) return {1};
  if (won == ClimbTowerSuccess) return {true};
  if (won == CROSS_ALLSTAR_GUESS_SUCCESS) return {2, 2};
  return {};
}

// A report from the ranking leads back there.
std::string_view PanelOf(const Origin& origin) {
  if (origin.won != CROSS_ALLSTAR_SCORE_SUCC) return origin.panel;
  using Report = CrossAllStarBattleReportType;
  // Reads the report type and resets it to None in one step, so a later replay cannot inherit it.
  // A second call for the same replay would therefore return the battle panel instead of the
  // ranking.
  const Report type = std::exchange(CrossServAllStarDataCenter::State().battleReportType, Report::None);
  return type == Report::ScoreBattleSameServerReport ? UIPanelDefine::CrossServAllStarScorebattle_Rank
                                                     : origin.panel;
}

}  // namespace

void LeaveReplay(EmBattleResultStatus status) {
  GameStateManager& game = GameStateManager::Instance();
  if (status == ELITECOPY_SUCCESS || status == ELITECOPY_FAILED) {
    game.StartEliteCopyScene();
    return game.SetBattleType(BattleType::NONE);
  }
  if (status == OrnamentPick_One_Success || status == OrnamentPick_One_Fail) {
    const auto piece = OrnamentDataCenter::State().curQiangDuoSPItemVO;
    // The second argument is true only if a contested piece is known and the player owns at least
    // one chip of its ornament.
    game.StartOrnamentScene(true, piece && OrnamentDataCenter::GetOrnamentChipCount(piece->ornamentsID) > 0);
    return game.SetBattleType(BattleType::NONE);
  }
  for (const Origin& origin : kOrigins) {
    if (status != origin.won && status != origin.lost) continue;
    const std::string_view panel = PanelOf(origin);
    const bool is_closed = origin.function != 0 && RoleDataCenter::IsInPunished(origin.function);
    // A closed function or a panel without a registered class only drops the panel; the break
    // still leads to the city below.
    if (is_closed || !PanelClasses::Find(panel)) break;
    // Must come before StartCityScene, which is to find the panel already set. For
    // CROSS_ALLSTAR_GUESS_FAIL, this passes the guess panel, the all-star entrance panel and the
    // arguments 2 and 2.
    game.SetChangeScenePanel(panel, origin.inAllStars ? UIPanelDefine::CrossServerAllStarEntranceUIpanel : "",
                             ArgumentsOf(origin.won));
    break;
  }
  game.StartCityScene();
  game.SetBattleType(BattleType::NONE);
}

}  // namespace game::results
