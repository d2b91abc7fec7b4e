#pragma once

#include <cstdint>

#include "engine/base/shared.h"

namespace game {

struct OtherHeroBean;

// The hero that a row of the robot hero table stands for; 0 without the row.
int32_t HeroOfRobot(int32_t robotHeroId);
// That hero as team lists show it, without a level.
Shared<OtherHeroBean> RobotHeroBean(int32_t robotHeroId);

}  // namespace game
