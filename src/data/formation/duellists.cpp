/*
 * Adds up the power of duelling heroes, preferring the team that LoadFormation finds for a mode.
 */
#include "data/formation/duellists.h"

#include "data/formation/common_formation.h"
#include "data/heroes/hero_queries.h"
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

int64_t DuellistsPower(std::string_view team) {
  // totalPower() belongs to this team only because LoadFormation has just set it.
  return CommonFormation::LoadFormation(team) ? CommonFormation::totalPower() : DuellistsPower();
}

}  // namespace game
