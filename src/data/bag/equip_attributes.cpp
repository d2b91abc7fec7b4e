/*
 * Tells which attributes a piece of equipment has and what they are worth by level and refining.
 */
#include "data/bag/equip_attributes.h"

#include "data/bag/refine.h"
#include "enums/heroes.h"

namespace game {

constexpr EquipAttribute kEquipAttributes[4] = {
    {&EquipTemplateVO::attack, &EquipTemplateVO::attackUp, EmHeroAttributes::Attack},
    {&EquipTemplateVO::magicResistance, &EquipTemplateVO::magicResistanceUp, EmHeroAttributes::MagDefense},
    {&EquipTemplateVO::armor, &EquipTemplateVO::armorUp, EmHeroAttributes::PhyDefense},
    {&EquipTemplateVO::hp, &EquipTemplateVO::hpUp, EmHeroAttributes::HP}};

// Needs the piece's own record for its level and key, so a preview cannot be passed.
int64_t EquipAttribute::ValueOf(const EquipDataInfo& piece) const {
  const EquipTemplateVO& row = *piece.equipTemplateVO;
  const int64_t value = ValueAt(row, piece.equipBagInfo->lv);
  // Without a row of limits there is nothing to refine, and the level alone decides.
  const auto limits = SuccinctTemplateVODataCenter::GetTemplateVO(row.equipID, false);
  if (!limits) return value;
  const auto refined = EquipRefine::GetEquipRefineInfoByKey(piece.Key());
  return value + EquipRefine::GetEquipmentRefineAttValue(*limits, *refined, static_cast<int32_t>(type));
}

std::vector<EquipAttribute> AttributesOf(const EquipTemplateVO& row) {
  std::vector<EquipAttribute> found;
  for (const EquipAttribute& attribute : kEquipAttributes) {
    if (row.*attribute.base == 0) continue;
    // The table's order decides which one stays: with attack, armour and hit points all set,
    // armour is dropped and attack and hit points remain.
    if (found.size() == 2) found.pop_back();
    found.push_back(attribute);
  }
  return found;
}

}  // namespace game
