#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/base/port.h"
#include "engine/base/value.h"

namespace game {

enum class BattleType : int32_t;
enum class BattleXtreme : int32_t;
enum class EBattleGameMode : int32_t;
enum class GameState : int32_t;
class LevelManagerBase;
class Node;

// One for each way into a scene.
enum class SceneStart {
  City,
  TeamFighting,
  EliteCopy,
  NewEliteCopy,
  NewCrossArena,
  DoubleTower,
  CommonDefine,  // as City, but the heroes' dot stays as it is
  CityWithoutScreen,
  ADGame,
  Battle,
  EliteCopyBattle,
  NewNightmareCopyBattle,
  TeamFightingPve,
  ClubPVE,
  WarHighestPVE,
  PvpBattle,
  ClubPVP,
  ElitePVP,
  Tower,
  Warhighest,
  WarHighestBattle,
  Club,
  ClubBattle,
  Arena,
  ArmyBoss,
  LadderMatch,
  Ornament,
  LevelMap
};

// A change to another scene, with what it needs to know.
struct SceneRequest {
  SceneStart scene;
  std::string panelId = {};  // where the caller chooses the panel that opens after the change
  Args args = {};            // of that panel
  bool loadingTodo = false;  // it opens behind the loading screen already
  BattleType type{-1};       // of a fight
  int32_t waveID = 0;
  int32_t levelID = 0;  // where it does not follow from the wave
};

// The panel that is to open after the next scene change.
struct ChangeScenePanel {
  std::string id;
  std::string OpenWhenClosePanelID;  // follows when that one closes
  Args args;
};

// Why the player goes back to the title.
enum class Leaving {
  CutOff,            // the server knows, or can't be told
  OnPurpose,         // the server is told, and the title knows the player
  ForAnotherAccount  // the server is told, and the title asks who plays
};

// The start-up and the level loader, which carry out what the game-state manager is asked for.
class ScenePort : public Port<ScenePort> {
 public:
  virtual void Start(const SceneRequest&) {}
  virtual void EnterGame() {}
  virtual void ReturnTOLogin(Leaving) {}
  virtual void LeftCity() {}  // the camera's place is to be remembered
  virtual void StartSplash() {}
  virtual bool IsLoading() { return false; }
  virtual Ref<Node> LevelNode() { return {}; }
  virtual Ref<LevelManagerBase> LevelManager(std::optional<GameState>) { return {}; }
};

// What the game-state manager needs of the interface and the session.
class GameStatePort : public Port<GameStatePort> {
 public:
  virtual void Open(const ChangeScenePanel&) {}
  // Ends what belongs to a login and is no PerLogin value.
  virtual void ClearUserData() {}
};

// Which scene the client is in, and the wave that it fights. What else is to know of a fight is in the
// `Fight`.
class GameStateManager {
 public:
  static GameStateManager& Instance();

  GameState GetCurState() const { return curState_; }
  void SetCurState(GameState state) { curState_ = state; }
  GameState GetPrevState() const { return prevState_; }
  void ChangeGameState(GameState state);  // loads nothing

  int32_t WaveID = 0;
  int32_t LevelID = 0;
  BattleXtreme isXtreme{};
  EBattleGameMode gameMode{};

  bool IsLoading() const { return ScenePort::Get().IsLoading(); }  // a scene change is under way
  // The current scene's controller, or the one that exists for a state; null if there is none.
  Ref<LevelManagerBase> GetLevelManager(std::optional<GameState> state = std::nullopt) const {
    return ScenePort::Get().LevelManager(state);
  }

  void StartSplash() { ScenePort::Get().StartSplash(); }  // once the user agreement is accepted
  void EnterGame() { ScenePort::Get().EnterGame(); }
  void ReturnTOLogin(Leaving why);  // ignored on the splash and at the login
  void ClearLastUserData();         // nothing of this player reaches the next one

  void SetChangeScenePanel(std::string_view id, Args args = {}) {
    SetChangeScenePanel(id, "", std::move(args));
  }
  void SetChangeScenePanel(std::string_view id, std::string_view openWhenCloseID, Args args);
  void CancelChangeScenePanel() { change_scene_panel_.reset(); }
  bool HasChangeScenePanel() const { return change_scene_panel_.has_value(); }
  void OpenChangeScenePanel();

  // Ignored while a scene loads.
  void Start(SceneStart scene) { ScenePort::Get().Start({scene}); }
  void StartFight(SceneStart scene, BattleType type, int32_t waveID, int32_t levelID = 0);
  void StartWithPanel(SceneStart scene, std::string_view panelId, bool loadingTodo, Args args = {});
  void StartLevelMapScene(int32_t waveID);  // with the arrow at that stage

  bool IsIn(GameState state) const { return curState_ == state; }
  bool IsInBattle() const { return IsInPveBattle() || IsInPvpBattle(); }
  bool IsInPveBattle() const;
  bool IsInPvpBattle() const;
  bool IsInPVPCity() const;

 private:
  GameState curState_{};
  GameState prevState_{};
  std::optional<ChangeScenePanel> change_scene_panel_;
};

}  // namespace game
