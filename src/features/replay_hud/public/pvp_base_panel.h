#pragma once

#include <vector>

#include "battle/view/running_replay.h"
#include "engine/scene/component.h"
#include "framework/panels/panel.h"

namespace game::replay_hud {

using replay::EventKind;
using replay::Replay;
using replay::Side;

// A component of a replay's overlay. It reads the replay and keeps nothing of it but places.
class ReplayPart : public Component {
 public:
  virtual void Init(const Replay&) {}  // at the opening, and when the replay starts anew
  virtual void OnReplayEvent(const Replay&, const replay::Event&) {}
  virtual void Refresh(const Replay&) {}  // once a frame, after the ticks; must not allocate
  virtual void OnBackKey() {}
};

// The overlay of a replayed fight. It finds the parts in its layout by itself and hands them what happens.
class PvpBasePanel : public UIPanelCtrlBase, public replay::ReplayHud {
 public:
  PvpBasePanel() { motion = PanelMotion::None; }

  void OnOpen(const Args&) override;
  void OnClose() override;
  void OnLateUpdate() override;
  void CloseClick() override;
  void OnReplayEvent(const replay::Event& event) override;
  void OnRestart() override;

 protected:
  virtual void Init(const Replay&) {}  // before the parts
  virtual void Refresh(const Replay&) {}

 private:
  std::vector<ReplayPart*> parts_;  // they live as long as the panel
};

}  // namespace game::replay_hud
