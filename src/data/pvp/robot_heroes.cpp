/*
 * Looks up the hero behind a robot's row and wraps it in a bean with level -1 for none; without a
 * row the hero is 0.
 */
#include "data/pvp/robot_heroes.h"

#include "data/missing_rows.h"
#include "protocol/common.h"
#include "tables/rows/pvp.h"

namespace game {

int32_t HeroOfRobot(int32_t robotHeroId) {
  const auto robot = RowLoggedOnce<RobotHeroTemplateVO>(robotHeroId);
  return robot ? robot->heroID : 0;
}

Shared<OtherHeroBean> RobotHeroBean(int32_t robotHeroId) {
  auto hero = MakeShared<OtherHeroBean>();
  hero->heroModelId = HeroOfRobot(robotHeroId);
  hero->level = -1;
  return hero;
}

}  // namespace game
