/*
 * Turns a request for a scene into a new game state, a panel to open and a call of the loader. A
 * constant table holds one row per start: its state, its way of loading, its cover, its panel and
 * its hooks. StartScene finds the row and works through it in a fixed order: refusals, the panel,
 * the state, the battle record and then the load. That order matters, as the hooks and the loader
 * rely on what earlier steps stored in GameStateManager. PanelOfScene reads the same table from
 * state to panel.
 */
#include "app/scenes/scene_starts.h"

#include <algorithm>
#include <span>

#include "app/scenes/loading_manager.h"
#include "app/scenes/mode_port.h"
#include "data/open_panels.h"
#include "data/pvp/fight.h"
#include "data/pvp/journey.h"
#include "data/role/debts.h"
#include "enums/battle.h"
#include "enums/game_flow.h"
#include "features/global/public/loading_panel.h"
#include "panels/ArenaPanel_new.h"
#include "panels/BattleFormationPanel.h"
#include "panels/ClubArmyBossPanel.h"
#include "panels/ClubFbEntrancePanel.h"
#include "panels/CrossArenaPanel.h"
#include "panels/DoubleTowerMainPanel.h"
#include "panels/MineralFormationPanel.h"
#include "panels/TeamFightingMainPanel.h"
#include "panels/UIEliteTranscriptPanel.h"
#include "panels/UIFbLevelPanel.h"
#include "panels/UILadderMatchPanel.h"
#include "panels/UIOrnamentPickPanel.h"
#include "protocol/warhighest.h"
#include "shell/main_root.h"
#include "shell/texts.h"
#include "tables/rows/waves.h"
#include "tables/rules/waves.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

// Decides which loader call ends StartScene and where the level's name comes from. Level, Wave and
// Pvp lead to StartLoad, the other two to FastLoad.
enum class Way {
  Level,       // a full load of the row's level
  Wave,        // of the wave's map
  Pvp,         // of the row's level, or of the fight's own
  Fast,        // no level
  FastOrPanel  // no level; in the city the panel simply opens
};
// Picture and Bar both show the loading panel and differ in the flag passed to it; None leaves it
// out.
enum class Cover { None, Bar, Picture };

// A panel named here wins over the request's panelId, which counts only if the row has none. The
// before hook runs while the old state still holds, and also when an open city makes do with the
// panel.
struct SceneRow {
  SceneStart scene;
  GameState state;
  Way way;
  std::string_view level = {};
  Cover cover = Cover::None;
  std::string_view panel = {};
  void (*before)() = nullptr;
  void (*after)(const SceneRequest&) = nullptr;  // the state and the battle record are set
};

// Works only as an after hook: LevelID is read from the game state, where RecordBattle has put it
// shortly before.
void RequestLevelInfo(const SceneRequest& request) {
  if (request.type == BattleType::DAILY_BATTLE || request.type == BattleType::ELITE_BATTLE) return;
  ModePort::Get().RequestLevelInfo(GameStateManager::Instance().LevelID);
}

void EnterWarHighest(const SceneRequest&) { WarhighestCGMessage::CG_WarHighest_Enter(true); }

void BeforeLevelMap() { Main::SetGameSpeed(1); }

void BeforeClubBattle() {
  Main::SetGameSpeed(1);
  ModePort::Get().RequestClubBattleStatus();
}

// The rows are static, so the span stays valid after the return. Lambdas in the table must not
// capture, or they would not convert to plain function pointers.
std::span<const SceneRow> SceneRows() {
  using enum GameState;
  using enum Way;
  using S = SceneStart;
  constexpr Cover kPicture = Cover::Picture, kBar = Cover::Bar, kNone = Cover::None;
  static constexpr SceneRow kRows[] = {
      {S::City, GS_CITY, Level, "City", kPicture},
      {S::TeamFighting, GS_CITY, Level, "City", kPicture, panels::TeamFightingMainPanel},
      {S::EliteCopy, GS_CITY, Level, "City", kPicture, panels::UIEliteTranscriptPanel},
      {S::NewEliteCopy, GS_CITY, Level, "City", kPicture, panels::UIEliteTranscriptPanel},
      {S::NewCrossArena, GS_CITY, Level, "City", kPicture, panels::CrossArenaPanel},
      {S::DoubleTower, GS_CITY, Level, "City", kPicture, panels::DoubleTowerMainPanel},
      {S::CommonDefine, GS_CITY, Level, "City", kPicture},
      {S::CityWithoutScreen, GS_CITY, Level, "City", kNone},
      {S::ADGame, GS_ADGAME, Level, "adgame", kPicture},
      {S::Battle, GS_BATTLE_PVE, Wave, "", kPicture, "", nullptr, RequestLevelInfo},
      {S::EliteCopyBattle, GS_ELITECOPY_PVE, Wave, "", kPicture, "", nullptr, RequestLevelInfo},
      {S::NewNightmareCopyBattle, GS_NEWNIGHTMARE, Wave, "", kPicture},
      {S::TeamFightingPve, GS_TEAMFIGHTING_PVE, Wave, "", kPicture},
      {S::ClubPVE, GS_CLUB_PVE, Wave, "", kPicture},
      {S::WarHighestPVE, GS_WARHIGHEST_PVE, Wave, "", kPicture},
      {S::PvpBattle, GS_BATTLE_PVP, Pvp, "", kPicture},
      {S::ClubPVP, GS_CLUB_PVP, Pvp, "PVPBattle", kBar},
      {S::ElitePVP, GS_ELITECOPY_PVP, Pvp, "PVPBattle", kBar},
      {S::Tower, GS_TOWER, Level, "InfiniteTower", kPicture, "", [] { ModePort::Get().RequestTowerData(); }},
      {S::Warhighest, GS_WARHIGHEST, Level, "EnhanceBattle", kNone, "", nullptr, EnterWarHighest},
      {S::WarHighestBattle, GS_WARHIGHEST, Level, "EnhanceBattle", kPicture, "", nullptr, EnterWarHighest},
      {S::Club, GS_CLUB, Level, "Club", kPicture},
      {S::ClubBattle, GS_CLUB_BATTLE, Fast, "", kNone, panels::ClubFbEntrancePanel, BeforeClubBattle},
      {S::Arena, GS_ARENA, FastOrPanel, "", kNone, panels::ArenaPanel_new,
       [] { ModePort::Get().RequestArenaList(); }},
      {S::ArmyBoss, GS_CLUB_ARMY_BOSS, FastOrPanel, "", kNone, panels::ClubArmyBossPanel},
      {S::LadderMatch, GS_LADDER_MATCH, FastOrPanel, "", kNone, panels::UILadderMatchPanel},
      {S::Ornament, GS_ORNAMENT, FastOrPanel, "", kNone, panels::UIOrnamentPickPanel},
      {S::LevelMap, GS_LEVELMAP, Fast, "", kNone, panels::UIFbLevelPanel, BeforeLevelMap}};
  return kRows;
}

// Every start that can be requested needs a row, as the result of the search is dereferenced
// unchecked.
const SceneRow& RowOf(SceneStart scene) { return *std::ranges::find(SceneRows(), scene, &SceneRow::scene); }

bool HasNoLevel(const SceneRow& row) { return row.way == Way::Fast || row.way == Way::FastOrPanel; }

// Returns the wave's map.
std::string RecordBattle(const SceneRequest& request, const BattleNormalSetVO& wave) {
  GameStateManager& game = GameStateManager::Instance();
  // Here the request brings its level itself; for other waves the level is derived from the wave.
  const bool war_highest = request.scene == SceneStart::WarHighestPVE;
  game.WaveID = request.waveID;
  game.LevelID = war_highest ? request.levelID : LevelOfWave(request.waveID);
  game.isXtreme = static_cast<BattleXtreme>(wave.isXtreme);
  game.gameMode = static_cast<EBattleGameMode>(wave.gameMode);
  const std::string own_map = war_highest ? ModePort::Get().EnterWarHighestWave(request.levelID) : "";
  return own_map.empty() ? std::string(wave.mapID) : own_map;
}

// The debt check comes first and concerns the arena alone. A request for the club is also dropped
// if the player is already there.
bool IsRefused(const SceneRequest& request, const LoadingManager& loader) {
  constexpr int32_t kArenaPunishment = 188;
  if (request.scene == SceneStart::Arena && !CheckNoDebt(kArenaPunishment)) return true;
  return loader.IsLoading() ||
         (request.scene == SceneStart::Club && GameStateManager::Instance().IsIn(GameState::GS_CLUB));
}

}  // namespace

// The first match wins, so the order of the tests is their priority. With airfight and clubBoss
// both set the map is PVPBattle04; with lostBattleHymn and clubBoss it is PVPBattle02. A team type
// other than 1 or 2 falls through to the flags.
std::string PvpMapOf(const PvpFight& fight) {
  if (fight.doubleTowerTeam == 1) return "PVPBattle";
  if (fight.doubleTowerTeam == 2) return "PVPBattle02";
  if (fight.airfight) return "PVPBattle04";
  if (fight.worldBoss) return "PVPBattle03";
  return fight.lostBattleHymn ? "PVPBattle02" : fight.clubBoss ? "PVPBattle01" : "PVPBattle";
}

// The test for a missing level is needed because city rows name panels too: GS_CITY must give an
// empty name, or Scenes::LeaveEmptyScene would take the city for a scene made of panels.
std::string_view PanelOfScene(GameState state) {
  const auto row = std::ranges::find_if(
      SceneRows(), [=](const SceneRow& each) { return each.state == state && HasNoLevel(each); });
  return row == SceneRows().end() ? "" : row->panel;
}

void StartScene(const SceneRequest& request, LoadingManager& loader) {
  if (IsRefused(request, loader)) return;
  GameStateManager& game = GameStateManager::Instance();
  const SceneRow& row = RowOf(request.scene);
  // Looked up before anything changes, so an unknown waveID leaves the state, the panels and the
  // current fight as they were.
  const auto wave =
      row.way == Way::Wave ? StaticDataCenter::GetBattleNormalTemplate(request.waveID) : nullptr;
  if (row.way == Way::Wave && !wave) return;

  if (row.before) row.before();
  if (row.way == Way::Wave) CloseGlobalPanel(panels::BattleFormationPanel);
  if (row.way == Way::Pvp) CloseGlobalPanel(panels::MineralFormationPanel);
  const std::string_view panel = row.panel.empty() ? request.panelId : row.panel;
  // Stored ahead of both calls of OpenChangeScenePanel below, which take no arguments.
  if (!panel.empty()) game.SetChangeScenePanel(panel, request.args);
  // Leaves before the state change, so the player stays in GS_CITY and nothing is loaded.
  if (row.way == Way::FastOrPanel && game.IsIn(GameState::GS_CITY)) return game.OpenChangeScenePanel();
  NoteSceneChange(row.state);

  if (wave) {
    EnterFight(request.type);
  } else {
    // A PvP fight has no battle type of its own and passes the default. Any other scene without a
    // wave ends the fight, the panel scenes included.
    row.way == Way::Pvp ? EnterFight({}) : EndFight();
  }
  // Has to be worked out before ChangeGameState, after which GS_LOGIN no longer holds. The login
  // stands in the level "City" too, so swapping the controllers is enough.
  const bool city_is_loaded = game.IsIn(GameState::GS_LOGIN) && request.scene == SceneStart::City;
  game.ChangeGameState(row.state);
  if (city_is_loaded) return loader.FastSwitch();
  // Scenes without a level end here, so an after hook, a cover or loadingTodo would have no effect
  // on them.
  if (HasNoLevel(row)) return loader.FastLoad();

  std::string level = wave ? RecordBattle(request, *wave) : std::string(row.level);
  if (row.way == Way::Pvp) game.gameMode = EBattleGameMode::PVP;
  // PvpBattle leaves its level empty and asks the port for the fight; ClubPVP and ElitePVP keep
  // the map of their row.
  if (row.way == Way::Pvp && level.empty()) level = PvpMapOf(ModePort::Get().CurrentPvpFight());
  if (row.after) row.after(request);
  loader.StartLoad(level);
  if (row.cover != Cover::None) {
    global::UILoadingPanel::Show(row.cover == Cover::Picture, ModePort::Get().IsDoubleTower());
  }
  // Opens the stored panel at once, when the load has only been started.
  if (request.loadingTodo) game.OpenChangeScenePanel();
}

}  // namespace game
