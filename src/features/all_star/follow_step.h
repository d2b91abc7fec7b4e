#pragma once

#include "data/all_star/all_star_data_center.h"
#include "framework/panels/panel.h"

namespace game::all_star {

using LocalStars = AllStarDataCenter;  // the championship of the player's own server

// Leaves a screen whose step is over, with what it has opened, for the one that has followed. True if it is
// gone. Whoever is elsewhere finds the new one when he comes back.
bool FollowStep(UIPanelCtrlBase& panel);

}  // namespace game::all_star
