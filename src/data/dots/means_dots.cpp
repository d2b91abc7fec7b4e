#include "data/dots/means_dots.h"

#include "data/dots/dots.h"
#include "data/heroes/hero_dots.h"
#include "data/pantheon/pantheon_data_center.h"
#include "data/talents/equip_gifts_data_center.h"

namespace game {

void TouchDotsOfMeans() {
  for (const DotCheck check : {HeroDots::FormationHeroCouldStrength, HeroDots::FormationHeroCouldUpGrade,
                               HeroDots::FormationHeroCouldAdvance, HeroDots::FormationHeroCouldAwaken,
                               HeroDots::CheckMainCityHeroRP})
    TouchDots(check);
  EquipGiftsDataCenter::HandleRedPoint();
  PantheonDataCenter::JudgePantheonRedPoint();
}

}  // namespace game
