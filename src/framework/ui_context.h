#pragma once

#include "engine/base/blocker.h"
#include "engine/base/singular.h"
#include "engine/scene/world.h"
#include "engine/ui/root.h"
#include "engine/ui/system.h"
#include "framework/anim/anim_center.h"
#include "framework/anim/timeline_controller.h"
#include "framework/dots/function_switches.h"
#include "framework/dots/red_points.h"
#include "framework/panels/overlays.h"
#include "framework/panels/panel_manager.h"
#include "framework/panels/panel_ports.h"
#include "framework/panels/script_panel.h"
#include "framework/panels/subscriptions.h"
#include "framework/prefs/player_prefer_entries.h"
#include "shell/data_hub.h"

namespace game {

// Everything that the screens share, as one object: the program makes one, each test its own.
class UiContext : public Object, public Singular<UiContext> {
 public:
  // All panels open below `root`, which outlives the scenes.
  UiContext(World& world, UIRoot& root);
  explicit UiContext(World& world) : UiContext(world, UIRoot::Make(world)) {}

  // Whose dots and memories count from now on. Called when the role's record has come, before its dots do.
  void SetRole(int32_t serverID, int64_t roleKey);
  void ForgetRole();  // at log-out

  void RefreshPanels() {
    scene.RefreshPanels();
    global.RefreshPanels();
  }

  World& world;

  DynamicDataCenter data;
  Redraws redraws;
  UIAnimCenter anims;
  UTAController timelines;
  RedPointManager redPoints;
  PropertyNotifyManager properties;
  FunctionOpenMgr switches;
  PreferRole prefers;
  Signal<Node&> clicked;                       // on any node with callbacks, before these
  Blocker& drags = UISystem::Current().drags;  // held while the animation of an opening screen plays
  // Called with the id after every opening, by either manager.
  Signal<const std::string&> OnOpenPanel;
  UIPanelManager scene{*this};   // the screens of the present scene
  UIPanelManager global{*this};  // dialogs and other panels that outlive it
  PanelOverlays overlays{*this};

 private:
  void Update();
};

// The panels of the present scene. Every scene begins with null.
struct UIPanelManagerLocal {
  static UIPanelManager& Instance() { return UiContext::Current().scene; }
  static void Release() { Instance().ReleasePanelMap(); }
  // Shows or hides all of them at once.
  static void SetUIActive(bool active) { Instance().UiRoot()->SetActive(active); }
};

// Panels that stay open when the scene changes; the return to the login releases them.
struct UIPanelManagerGlobal {
  static UIPanelManager& Instance() { return UiContext::Current().global; }
  static void Release() { Instance().ReleasePanelMap(); }
};

}  // namespace game
