/*
 * Turns the five unlock levels of each companion into rows for the list of what opens next,
 * leaving out companions that lack a row in either table.
 */
#include "data/companions/openings.h"

#include "data/companions/harem_data_center.h"
#include "shell/texts.h"
#include "tables/arena.h"
#include "tables/rows/companions.h"
#include "tables/rows/heroes.h"

namespace game {

std::vector<NewFunctionTemplateVO> CompanionOpenings(int32_t level) {
  std::vector<NewFunctionTemplateVO> list;
  for (const int32_t id : HaremDataCenter::GetHaremHeroList()) {
    const auto harem = HaremTemplateVODataCenter::GetTemplateVO(id, true);
    const auto hero = HeroTemplateVODataCenter::GetTemplateVO(id, true);
    if (!harem || !hero) continue;
    int32_t order = 0;
    for (const int32_t open_level : {harem->unlockLevel1, harem->unlockLevel2, harem->unlockLevel3,
                                     harem->unlockLevel4, harem->unlockLevel5}) {
      ++order;
      // A level equal to the role's still counts: at 30, unlocks at 20, 30 and 40 give rows for
      // the last two. The order is raised before this test, so they stay numbers 2 and 3.
      if (open_level < level) continue;
      const std::string about = TextOf("NewGuide_NewHaremHeroSkill", TextOf(hero->nameType), order);
      list.push_back({.openLv = open_level,
                      .picture = harem->picture,
                      .desID = KeepText(about),
                      .banList = 1,
                      .functionNameLang = "LevelUp_HaremHeroSkill"});
    }
  }
  return list;
}

}  // namespace game
