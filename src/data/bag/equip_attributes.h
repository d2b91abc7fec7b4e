#pragma once

#include <vector>

#include "data/bag/bag_entries.h"
#include "enums/heroes.h"

namespace game {

// An attribute of the bag's equipment, of which each piece has one or two.
struct EquipAttribute {
  int32_t EquipTemplateVO::*base, EquipTemplateVO::*growth;
  EmHeroAttributes type;

  int64_t ValueAt(const EquipTemplateVO& row, int32_t level) const {
    return row.*base + int64_t{row.*growth} * level;
  }
  int64_t ValueOf(const EquipDataInfo& piece) const;  // with what refining has brought
};
inline constexpr EquipAttribute kEquipAttributes[] = {
    {&EquipTemplateVO::attack, &EquipTemplateVO::attackUp, EmHeroAttributes::Attack},
    {&EquipTemplateVO::magicResistance, &EquipTemplateVO::magicResistanceUp, EmHeroAttributes::MagDefense},
    {&EquipTemplateVO::armor, &EquipTemplateVO::armorUp, EmHeroAttributes::PhyDefense},
    {&EquipTemplateVO::hp, &EquipTemplateVO::hpUp, EmHeroAttributes::HP}};
std::vector<EquipAttribute> AttributesOf(const EquipTemplateVO& row);  // a third takes the second's place

}  // namespace game
