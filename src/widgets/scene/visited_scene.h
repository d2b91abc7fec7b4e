#pragma once

#include <string_view>
#include <vector>

#include "engine/task.h"
#include "shell/level_manager.h"

namespace game {

// The root of a level that is made of widgets. They lie behind all panels. The piece is `SceneStage`.
class SceneStage : public LevelRoot {
 public:
  Field<Node> stage{"stage"};

  static Ref<SceneStage> Current();  // null outside such a level
  void InitMark() override;
};

// A scene that is visited, not fought: it opens its panels, and one of them leads back.
class VisitedScene : public LevelManagerBase {
 public:
  void InitUIPanel() override;
  bool StartLevelOver() override { return started_; }
  void Release(bool half) override;
  void OnUpdate() override;

  // As soon as nothing loads any more.
  void GoBack() { leaves_ = true; }

 protected:
  // One after the other. The scene is shown once they are open; if one fails to open, it ends in the city.
  KXTask<bool> OpenPanels(std::vector<std::string_view> ids);
  void ShowAtOnce() { started_ = true; }
  virtual void Leave();

 private:
  bool started_ = false, leaves_ = false;
};

}  // namespace game
