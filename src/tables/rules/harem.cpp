/*
 * Works out what favor earns from a hero of the harem, in whole tenths.
 */
#include "tables/rules/harem.h"

#include "tables/rows/companions.h"

namespace game {

int32_t FavorTenths(const HaremTemplateVO& harem, int32_t favor) {
  return harem.upperLimit == 0 ? 0 : favor * 10 / harem.upperLimit;
}

int32_t HaremBonus(const HaremTemplateVO& harem, int32_t attribute, int32_t favor, int32_t role_level) {
  if (favor < harem.skillLiking) return 0;
  int32_t sum = 0;
  for (const auto& skill : harem.skills()) {
    if (skill.skillType == attribute && skill.unlockLevel <= role_level) sum += skill.skillParameter;
  }
  // A favor of 55 out of 100 makes 5 tenths, so skills that sum to 30 add 15.
  return FavorTenths(harem, favor) * sum / 10;
}

}  // namespace game
