#pragma once

#include "data/all_star/all_star_data_center.h"
#include "framework/panels/open_panel.h"
#include "framework/panels/panel.h"

namespace game::all_star {

using Local = AllStarDataCenter;  // the championship of the player's own server

// Leaves a screen whose step is over for the one that has followed. True if it is gone.
inline bool FollowStep(UIPanelCtrlBase& panel) {
  const std::string_view screen = Local::ScreenOfStep();
  if (screen == panel.PanelID()) return false;
  panel.ClosePanel();
  MUtils::OpenPanel(screen);
  return true;
}

}  // namespace game::all_star
