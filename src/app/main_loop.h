#pragma once

#include <string_view>

#include "app/scenes/scenes.h"
#include "shell/audio_manager.h"
#include "shell/resource_facade.h"

namespace game {

// The node that lives as long as the program, the services on it, and their share of each frame.
class MainLoop : public Object {
 public:
  explicit MainLoop(GameContent& content);

  Scenes& GetScenes() { return scenes_; }

 private:
  struct Root {
    Root();
    ~Root();
    Ref<Node> node;
  };
  void Update();
  void ShowTap(Vec2 point);

  Root root_;
  ResourceManagerNew resources_;
  AudioMgr audio_;
  Scenes scenes_{*root_.node};
  bool was_paused_ = false;
};

}  // namespace game
