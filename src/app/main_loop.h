#pragma once

#include <optional>

#include "app/reports.h"
#include "app/scenes/scenes.h"
#include "app/startup/startup_machine.h"
#include "app/wired_login.h"
#include "app/wired_lookups.h"
#include "shell/audio_manager.h"
#include "shell/resource_facade.h"

namespace game {

// The node that lives as long as the program, the services on it, and their share of each frame.
class MainLoop : public Object {
 public:
  explicit MainLoop(GameContent& content);

  // The first thing that the player sees follows. An empty address is the settings file's.
  void Begin(std::string center_server);
  StartupMachine& Startup() { return startup_; }
  Reports& GetReports() { return reports_; }

 private:
  struct Root {
    Root();
    ~Root();
    Ref<Node> node;
  };
  void LoadStartScene(const std::string& name);
  void Update();
  void GoBackInTurn();
  void ShowTap(Vec2 point);

  GameContent& content_;
  Root root_;
  ResourceManagerNew resources_;
  AudioMgr audio_;
  Scenes scenes_{*root_.node};
  StartupMachine startup_;
  WiredStartUp login_link_{startup_};
  WiredLookups lookups_;
  Reports reports_;
  Ref<Node> start_scene_;
  bool was_paused_ = false;
  std::optional<double> back_pressed_;  // when, until it is done
};

}  // namespace game
