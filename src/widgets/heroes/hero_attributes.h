#pragma once

#include "data/heroes/hero_data.h"
#include "engine/scene/component.h"
#include "tables/rules/heroes.h"

namespace game {

// A hero's attributes in as many AttributeLines as lie below it, the four main ones first. The pieces are
// `MainAttributes` and, with all eighteen, `HeroAttributes`.
class HeroAttributeCtrl : public Component {
 public:
  // The gain is what the next level adds to the four main ones.
  void SetData(const HeroData& hero, const HeroAttributes& gain = {});
  void SetData(const HeroStaticData& data);
  void ShowValues(const HeroAttributeBean& values, int32_t towerAttack,
                  const HeroAttributes& gain = {});  // as they are
};

// The hero's record with what he gains from the soul gear that he wears.
HeroAttributeBean WithSoulGear(const HeroData& hero);

// Ten-thousandths as a percentage with two decimals.
std::string ChanceText(int32_t chance);

}  // namespace game
