/*
 * Decides which heroes are unlocked in the book and lists its entries by camp. Both answers are
 * computed from the static tables on each call, and the returned pointers refer to the table's own
 * rows.
 */
#include "data/heroes/hero_handbook.h"

#include <algorithm>

#include "data/lists.h"
#include "data/role/role_data_center.h"
#include "tables/rows/heroes.h"

namespace game {

bool HeroHandbook::IsUnlocked(int32_t heroId) {
  const auto hero = HeroTemplateVODataCenter::GetTemplateVO(heroId, true);
  // Forms of one hero share a baseheroID, so owning one form unlocks the others. An unknown id
  // stays locked.
  return hero && std::ranges::any_of(HeroTemplateVODataCenter::All(), [&](const HeroTemplateVO& form) {
           return form.baseheroID == hero->baseheroID && RoleDataCenter::CheckHeroIsOwend(form.heroID);
         });
}

std::vector<const heroCollectTemplateVO*> HeroHandbook::PagesOf(int32_t camp) {
  std::vector<int32_t> camps;  // in the order in which they first appear
  for (const heroCollectTemplateVO& row : heroCollectTemplateVODataCenter::All()) {
    if (!Contains(camps, row.campType)) camps.push_back(row.campType);
  }
  // A nonzero camp without rows gives an empty result.
  if (camp != 0 || Contains(camps, camp)) camps.assign(1, camp);
  std::vector<const heroCollectTemplateVO*> rows;
  for (const int32_t page : camps) {
    // Kept as an index because push_back may move the rows and invalidate an iterator. Sorting
    // from here on leaves the camps before it untouched.
    const auto first = std::ssize(rows);
    for (const heroCollectTemplateVO& row : heroCollectTemplateVODataCenter::All()) {
      if (row.campType == page) rows.push_back(&row);
    }
    std::stable_sort(rows.begin() + first, rows.end(), [](auto* a, auto* b) { return a->order > b->order; });
  }
  return rows;
}

}  // namespace game
