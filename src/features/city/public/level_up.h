#pragma once

namespace game::city {

// Congratulates on the levels that are new since the last time. Returns whether there are any.
bool ShowLevelUp();

}  // namespace game::city
