/*
 * Finds a hero's master levels in the template table and words their bonuses for the player. The
 * hero's attributes carry one reached row ID for each kind; LevelsOf() turns such an ID into the
 * reached row and the following one, and TellOfChange() compares the IDs of two states to announce
 * what differs.
 */
#include "data/masters/master_levels.h"

#include "core/numbers.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/by_column.h"

namespace game::masters {
namespace {

std::string BonusesOf(const EquipMasterTemplateVO& row) {
  std::string text;
  for (const Attribute& bonus : row.attributes())
    text += Join(text.empty() ? "" : ", ", TextOf(Join("propertyName", bonus.pro)), " ", BonusText(bonus));
  return text;
}

}  // namespace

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

// Takes as next the first row of the kind, in table order, whose ID is larger, so the rows of a
// kind have to ascend. With rows 1, 2 and 3, ID 2 gives reached 2 and next 3; ID 0 gives no
// reached level and next 1; ID 3 leaves next null.
MasterLevels LevelsOf(MasterKind kind, int32_t reached_id) {
  MasterLevels levels;
  for (const EquipMasterTemplateVO& row : EquipMasterTemplateVODataCenter::All()) {
    if (MasterKind{row.equipMasterType} != kind) continue;
    if (row.ID == reached_id) levels.reached = &row;
    if (row.ID > reached_id && !levels.next) levels.next = &row;
  }
  return levels;
}

// A percentage wins over `value`: a `type` of 250 gives "+2.5%", and only a `type` of 0 shows the
// plain value.
std::string BonusText(const Attribute& bonus) {  // whose `type` holds a percentage in hundredths
  return bonus.type != 0 ? Join("+", MUtils::GetPercentString(static_cast<float>(bonus.type)))
                         : Join("+", bonus.value);
}

void TellOfChange(const HeroAttributeBean& before, const HeroAttributeBean& after) {
  using enum MasterKind;
  for (const MasterKind kind :
       {EquipmentStrengthening, EquipmentRefining, OrnamentStrengthening, OrnamentRefining}) {
    const int32_t then = ReachedId(before, kind), now = ReachedId(after, kind);
    if (then == now) continue;
    // The higher ID is the level that was gained or lost: both 3 to 4 and 4 to 3 name row 4. A
    // jump from 2 to 4 is told once, for row 4.
    const auto row = EquipMasterTemplateVODataCenter::GetTemplateVO(std::max(then, now), true);
    if (!row) continue;
    const std::string name = TextOf(row->equipMasterNameId);
    now > then ? Toast("EquipMaster_AlreadyActive", name, BonusesOf(*row))
               : Toast("EquipMaster_EquipOff", name);
  }
}

}  // namespace game::masters
