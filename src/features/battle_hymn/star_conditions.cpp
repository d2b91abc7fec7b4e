/*
 * Draws a room's star conditions, one copy of the sample for each.
 */
#include "features/battle_hymn/star_conditions.h"

#include "engine/scene/component_class.h"
#include "widgets/heroes/hero_stars.h"

namespace game::battle_hymn {
namespace {

const ComponentClass<StarCondition> kConditionClass;
const ComponentClass<StarConditions> kConditionsClass;

}  // namespace

void StarCondition::Show(int32_t star, bool met) {
  // An earlier Show may have hidden this copy.
  node().SetActive(true);
  number->SetText(Join(star / kOneStar));
  tick->SetActive(met);
}

void StarConditions::Show(const std::vector<int32_t>& stars, const std::vector<bool>& met) {
  node().SetActive(!stars.empty());
  // Conditions beyond the end of met get no tick, so callers may leave it out.
  for (size_t i = 0; i < stars.size(); ++i) copies_.At(i, sample).Show(stars[i], i < met.size() && met[i]);
  copies_.HideFrom(stars.size());
}

}  // namespace game::battle_hymn
