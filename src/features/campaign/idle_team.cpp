/*
 * Gathers the heroes of the first formation that yields a usable one, so a formation whose keys
 * all fail the lookup counts as empty.
 */
#include "features/campaign/idle_team.h"

#include "data/formation/common_formation.h"
#include "data/heroes/hero_queries.h"

namespace game::campaign {

HeroList IdleTeam() {
  HeroList team;
  for (const auto tag : {CommonFormation::HangUpFormationTag, CommonFormation::BattleFormationTag}) {
    for (const int64_t key : CommonFormation::GetFormation(tag)) {
      if (const auto hero = HeroQueries::GetHeroDataByKey(key); hero && hero->heroTmpl) team.push_back(hero);
    }
    if (!team.empty()) break;
  }
  return team;
}

}  // namespace game::campaign
