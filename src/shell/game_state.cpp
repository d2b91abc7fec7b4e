/*
 * Remembers the current and the previous scene state and the panel that waits for the next scene
 * change. Requests to start a scene go on to ScenePort as a SceneRequest and do not touch the
 * state themselves; it moves only when ChangeGameState or SetCurState is called. The battle and
 * city tests read that state alone.
 */
#include "shell/game_state.h"

#include <algorithm>

#include "core/lifetime.h"
#include "enums/game_flow.h"
#include "shell/script_entries.h"

namespace game {

GameStateManager& GameStateManager::Instance() {
  static GameStateManager manager;
  return manager;
}

void GameStateManager::ChangeGameState(GameState state) {
  // Both states are updated before LeftCity runs, so its receiver already sees the new one: from
  // GS_CITY to GS_ARENA, curState_ is GS_ARENA by then.
  prevState_ = std::exchange(curState_, state);
  if (prevState_ == GameState::GS_CITY) ScenePort::Get().LeftCity();
}

void GameStateManager::ReturnTOLogin(Leaving why) {
  if (!IsIn(GameState::GS_SPLASH) && !IsIn(GameState::GS_LOGIN)) ScenePort::Get().ReturnTOLogin(why);
}

void GameStateManager::ClearLastUserData() {
  // Dropped first, so that a panel chosen for this player cannot open after the next one's scene
  // change.
  CancelChangeScenePanel();
  Guarded("log-out", [] { GameStatePort::Get().ClearUserData(); });
  Guarded("log-out", [] { ILRContext::CallStaticFunc("ILRMain", "ClearLastUserData"); });
  ResetPerLogin();
}

void GameStateManager::SetChangeScenePanel(std::string_view id, std::string_view openWhenCloseID, Args args) {
  change_scene_panel_ = {std::string(id), std::string(openWhenCloseID), std::move(args)};
}

void GameStateManager::OpenChangeScenePanel() {
  // The slot is emptied before Open runs, so a panel opens once, and one that Open itself sets for
  // a later change is not wiped.
  if (const auto panel = std::exchange(change_scene_panel_, std::nullopt)) GameStatePort::Get().Open(*panel);
}

bool GameStateManager::IsInPveBattle() const {
  using enum GameState;
  constexpr GameState kStates[] = {GS_BATTLE_PVE,     GS_ELITECOPY_PVE,    GS_CLUB_PVE,
                                   GS_WARHIGHEST_PVE, GS_TEAMFIGHTING_PVE, GS_NEWNIGHTMARE};
  return std::ranges::count(kStates, curState_) > 0;
}

bool GameStateManager::IsInPvpBattle() const {
  return IsIn(GameState::GS_BATTLE_PVP) || IsIn(GameState::GS_CLUB_PVP) || IsIn(GameState::GS_ELITECOPY_PVP);
}

bool GameStateManager::IsInPVPCity() const {
  return IsIn(GameState::GS_ARENA) || IsIn(GameState::GS_TOWER) || IsIn(GameState::GS_ORNAMENT);
}

void GameStateManager::StartFight(SceneStart scene, BattleType type, int32_t waveID, int32_t levelID) {
  ScenePort::Get().Start({.scene = scene, .type = type, .waveID = waveID, .levelID = levelID});
}

void GameStateManager::StartWithPanel(SceneStart scene, std::string_view panelId, bool loadingTodo,
                                      Args args) {
  ScenePort::Get().Start(
      {.scene = scene, .panelId = std::string(panelId), .args = std::move(args), .loadingTodo = loadingTodo});
}

void GameStateManager::StartLevelMapScene(int32_t waveID) {
  // The stage travels as the only entry of args; the request's own waveID stays 0.
  ScenePort::Get().Start({.scene = SceneStart::LevelMap, .args = {waveID}});
}

}  // namespace game
