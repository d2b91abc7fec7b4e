#include "shell/game_state.h"

#include "core/lifetime.h"
#include "shell/script_entries.h"

namespace game {

GameStateManager& GameStateManager::Instance() {
  static GameStateManager manager;
  return manager;
}

void GameStateManager::ChangeGameState(GameState state) {
  prevState_ = std::exchange(curState_, state);
  if (prevState_ == GameState::GS_CITY) ScenePort::Get().LeftCity();
}

void GameStateManager::ReturnTOLogin(bool sendToServer, bool clearPreUser) {
  if (!IsInSplash() && !IsInLogin()) ScenePort::Get().ReturnTOLogin(sendToServer, clearPreUser);
}

void GameStateManager::ClearLastUserData(bool switchServ) {
  CancelChangeScenePanel();
  Guarded("log-out", [&] { GameStatePort::Get().ClearUserData(switchServ); });
  Guarded("log-out", [] { ILRContext::CallStaticFunc("ILRMain", "ClearLastUserData"); });
  ResetPerLogin();
}

void GameStateManager::SetChangeScenePanel(std::string_view id, std::string_view openWhenCloseID, Args args) {
  change_scene_panel_ = {std::string(id), std::string(openWhenCloseID), std::move(args)};
}

void GameStateManager::OpenChangeScenePanel() {
  if (const auto panel = std::exchange(change_scene_panel_, std::nullopt)) GameStatePort::Get().Open(*panel);
}

bool GameStateManager::IsInPveBattle() const {
  return curState_ == GameState::GS_BATTLE_PVE || curState_ == GameState::GS_ELITECOPY_PVE ||
         IsInClubPveBattle() || IsInWarHighestPveBattle() || IsInTeamFightingPveBattle() ||
         IsNewNightmareCopy();
}

bool GameStateManager::IsInPvpBattle() const {
  return curState_ == GameState::GS_BATTLE_PVP || IsInClubPvpBattle() || IsInEliteCopyPVP();
}

void GameStateManager::StartNewEliteCopyScene(bool isAutoOpenETPvePanel) {
  ScenePort::Get().Start({.scene = SceneStart::NewEliteCopy, .args = {isAutoOpenETPvePanel}});
}

void GameStateManager::StartNewCrossArenaScene(bool isSeeFightReportBack) {
  ScenePort::Get().Start({.scene = SceneStart::NewCrossArena, .args = {isSeeFightReportBack}});
}

void GameStateManager::StartCommonDefineScene(std::string_view panelId, bool loadingTodo, Args args) {
  ScenePort::Get().Start({.scene = SceneStart::CommonDefine,
                          .panelId = std::string(panelId),
                          .args = std::move(args),
                          .loadingTodo = loadingTodo});
}

void GameStateManager::ChangeGameStateCity(std::string_view openPanel, Args args) {
  ScenePort::Get().Start(
      {.scene = SceneStart::CityWithoutScreen, .panelId = std::string(openPanel), .args = std::move(args)});
}

void GameStateManager::StartADGameScene(std::string_view panelId, bool loadingTodo, Args args) {
  ScenePort::Get().Start({.scene = SceneStart::ADGame,
                          .panelId = std::string(panelId),
                          .args = std::move(args),
                          .loadingTodo = loadingTodo});
}

void GameStateManager::StartBattleScene(BattleType type, int32_t waveID) {
  ScenePort::Get().Start({.scene = SceneStart::Battle, .type = type, .waveID = waveID});
}

void GameStateManager::StartEliteCopyBattleScene(BattleType type, int32_t waveID) {
  ScenePort::Get().Start({.scene = SceneStart::EliteCopyBattle, .type = type, .waveID = waveID});
}

void GameStateManager::StartNewNightmareCopyBattleScene(BattleType type, int32_t waveID) {
  ScenePort::Get().Start({.scene = SceneStart::NewNightmareCopyBattle, .type = type, .waveID = waveID});
}

void GameStateManager::StartTeamFightingPveScene(BattleType type, int32_t waveID) {
  ScenePort::Get().Start({.scene = SceneStart::TeamFightingPve, .type = type, .waveID = waveID});
}

void GameStateManager::StartClubPVEScene(int32_t waveID) {
  ScenePort::Get().Start({.scene = SceneStart::ClubPVE, .type = BattleType::CLUB_BATTLE, .waveID = waveID});
}

void GameStateManager::StartWarHighestPVEScene(int32_t levelID, int32_t waveID) {
  ScenePort::Get().Start({.scene = SceneStart::WarHighestPVE,
                          .type = BattleType::WARHIGHEST_BATTLE,
                          .waveID = waveID,
                          .levelID = levelID});
}

void GameStateManager::StartLevelMapScene(int32_t waveID, int32_t arrowWaveID, bool showDetail) {
  ScenePort::Get().Start(
      {.scene = SceneStart::LevelMap, .args = {waveID == -1 ? WaveID : waveID, arrowWaveID, showDetail}});
}

}  // namespace game
