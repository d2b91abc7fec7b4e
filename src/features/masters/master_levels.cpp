/*
 * Finds the master level a hero has reached, and the one after it, among the rows of one kind.
 */
#include "features/masters/master_levels.h"

#include "tables/by_column.h"

namespace game::masters {

int32_t MasterLevels::PieceLevel() const { return next ? next->parameter : reached ? reached->parameter : 0; }

int32_t ReachedId(const HeroAttributeBean& hero, MasterKind kind) {
  switch (kind) {
    case MasterKind::EquipmentStrengthening: return hero.equipStrengId;
    case MasterKind::EquipmentRefining: return hero.equipSuccinctId;
    case MasterKind::OrnamentStrengthening: return hero.ornamentsStrengId;
    case MasterKind::OrnamentRefining: return hero.ornamentsRefineId;
  }
  return 0;
}

MasterLevels LevelsOf(MasterKind kind, int32_t reached_id) {
  MasterLevels levels;
  for (const EquipMasterTemplateVO& row : EquipMasterTemplateVODataCenter::All()) {
    if (MasterKind{row.equipMasterType} != kind) continue;
    if (row.ID == reached_id) levels.reached = &row;
    // Takes the first higher ID in table order, so the rows of a kind must rise by ID. With rows
    // 11 and 12, a reached ID of 0 gives no reached level and 11 as the next.
    if (row.ID > reached_id && !levels.next) levels.next = &row;
  }
  return levels;
}

}  // namespace game::masters
