#pragma once

#include "framework/prefs/player_prefer_entries.h"

namespace game {

// How many steps of the gem rebate were reached when the player last saw them. The store opens its panel once
// there are more.
inline constexpr PlayerPreferEntries::Text kRebateStepsSeen{"RechargeRebateJumpLevel", "0"};

}  // namespace game
