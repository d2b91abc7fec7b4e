#pragma once

#include <string_view>

#include "framework/prefs/player_prefer_entries.h"

namespace game {

// How many steps of the gem rebate were reached when the player last saw them, and before them in which
// edition of the event, as "start#steps". The store opens its panel once there are more.
inline constexpr PlayerPreferEntries::Text kRebateStepsSeen{"RechargeRebateJumpLevel", "0"};

// Whether the player hides how much he has paid, and what stands in its place.
inline constexpr PlayerPreferEntries::Bool kRebateSumHidden{"RebateSumHidden"};
inline constexpr std::string_view kHiddenSum = "******";

}  // namespace game
