#pragma once

#include <functional>

#include "app/scenes/loading_manager.h"
#include "shell/game_state.h"

namespace game {

// Carries out what the game-state manager is asked for: the splash, the login, the game and its scenes.
class Scenes : public Object, public ScenePort {
 public:
  explicit Scenes(Node& root);
  ~Scenes() override;

  void UserAgreement();  // the agreement if it is due, otherwise the splash
  void StartSplash() override;
  bool StartLoginScene();  // false while a scene loads
  void EnterGame() override;
  void ReturnTOLogin(Leaving why) override;
  void Start(const SceneRequest& request) override;
  void Update();

  void LeftCity() override;
  bool IsLoading() override { return loader_.IsLoading(); }
  Ref<Node> LevelNode() override { return loader_.LevelNode(); }
  Ref<LevelManagerBase> LevelManager(std::optional<GameState> state) override;

 private:
  enum : int32_t { kPutAside, kReturned, kQuit };  // what became of the program during a load

  void OnLoadFinished();
  void OnLoadFailed();
  void MarkLoading(int32_t outcome);
  void LeaveEmptyScene();

  LoadingManager loader_;
  bool enter_when_idle_ = false;
  std::function<void()> leave_when_idle_;
};

}  // namespace game
