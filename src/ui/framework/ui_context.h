#pragma once

#include "engine/base/singular.h"
#include "engine/scene/world.h"
#include "shell/blocker.h"
#include "shell/data_hub.h"
#include "ui/framework/anim/anim_center.h"
#include "ui/framework/anim/timeline_controller.h"
#include "ui/framework/dots/red_points.h"
#include "ui/framework/layout/panel_layouts.h"
#include "ui/framework/panels/overlays.h"
#include "ui/framework/panels/panel_manager.h"
#include "ui/framework/panels/panel_ports.h"
#include "ui/framework/panels/subscriptions.h"

namespace game {

// Everything that the screens share, as one object: the program makes one, each test its own.
class UiContext : public Object, public Singular<UiContext> {
 public:
  UiContext(World& world, PanelPorts& ports, LayoutSource& layouts);

  World& world;
  PanelPorts& ports;
  LayoutSource& layouts;

  DynamicDataCenter data;
  Redraws redraws;
  UIAnimCenter anims;
  UTAController timelines;
  RedPointManager redPoints;
  Blocker drags;  // held while the animation of an opening screen plays
  UIPanelManager scene{*this};   // the screens of the present scene
  UIPanelManager global{*this};  // dialogs and other panels that outlive it
  PanelOverlays overlays{*this};

 private:
  void Update();
};

// The panels of the present scene. Every scene begins with none.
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
