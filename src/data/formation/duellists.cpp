#include "data/formation/duellists.h"

#include "data/role/role_data_center.h"

namespace game {

int64_t DuellistsPower() {
  int64_t power = 0;
  for (const auto& entry : RoleDataCenter::State().pvpRoleHeroList) {
    if (const auto hero = HeroQueries::GetHeroDataByKey(entry->heroKey))
      power += hero->heroServerData->fightPower;
  }
  return power;
}

}  // namespace game
