#pragma once

#include "ui/framework/panels/panel.h"

namespace game {

// The title: where the player chooses how to begin.
class TitlePanel : public UIPanelCtrlBase {
 public:
  TitlePanel() { isFullscreen = true; }
  void OnGuestClick();
};

}  // namespace game
