/*
 * Answers questions about the player's airship from the lists and table rows that the server's
 * answers have filled in. The level row says how many slots of each kind are unlocked, the
 * constants say which group each slot takes, and GetEquipmentByType joins both with the fitted
 * parts into one entry a slot. Kinds and slots count from 1, but the arrays behind them from 0, so
 * the lookups subtract one.
 */
#include "data/plane_war/plane_data.h"

#include "data/lists.h"
#include "data/missing_rows.h"
#include "data/pantheon/attr_block.h"
#include "engine/format.h"
#include "tables/rows/plane_war.h"

namespace game {
namespace {

// Turns the row's numbered columns into an array, so that the caller can pair the present and
// planned properties by index.
std::array<AttrBlock, 2> TalentProperties(const airShipTalentLvlTemplateVO& row) {
  return {AttrBlock{row.pro1, row.type1, row.value1, row.show1},
          AttrBlock{row.pro2, row.type2, row.value2, row.show2}};
}

}  // namespace

std::array<std::string, 2> PlaneTalentData::TalentDataToString(int32_t planned_id) const {
  // Both lines stay empty without a row, or for a level below the present one.
  if (!talentTempDatas || planned_id < talentId) return {};
  const bool planning = planned_id > talentId;
  // For the present level the planned row is the present one, and the shorter format leaves the
  // difference out.
  const auto planned_row = planning ? RowLoggedOnce<airShipTalentLvlTemplateVO>(planned_id) : talentTempDatas;
  if (!planned_row) return {};
  const auto now = TalentProperties(*talentTempDatas), planned = TalentProperties(*planned_row);
  std::array<std::string, 2> lines;
  for (size_t i = 0; i < lines.size(); ++i) {
    // If a property is 50 now and 80 at the planned level, the line shows the 50 followed by a
    // gain of 30.
    lines[i] = Format(planning ? "{0} {1} [6cfaff]+{2}[-]" : "{0} {1}", now[i].Name(),
                      now[i].ValueText(now[i].propertyValue),
                      planned[i].ValueText(planned[i].propertyValue - now[i].propertyValue));
  }
  return lines;
}

std::span<const int32_t> PlaneSlotGroups(int32_t eType) {
  const auto& constants = ConstantsOrZero<airShipConsTemplateVO>();
  switch (PlaneEquipmentType{eType}) {
    case PlaneEquipmentType::MAIN_GUN: return constants.mainGunTypeId;
    case PlaneEquipmentType::SECOND_GUN: return constants.auxiliarGunTypeId;
    case PlaneEquipmentType::THIRD_GUN: return constants.armorTypeId;
  }
  // Reached by numbers outside the enum, since the cast above accepts any.
  return {};
}

Shared<PlaneTalentData> PlaneData::GetTalentDataByType(int32_t tType) const {
  return FirstWhere(talentDatas, [tType](const auto& talent) { return talent->talentType == tType; });
}

int32_t PlaneData::GetTalentNumByType(int32_t tType) const {
  const auto talent = GetTalentDataByType(tType);
  return talent ? talent->talentNum : 0;
}

int32_t PlaneData::GetEquipmentSoltNumByType(int32_t eType) const {
  if (!planeTempDatas) return 0;
  const std::array slots{planeTempDatas->mainGunNum, planeTempDatas->auxiliarGunNum,
                         planeTempDatas->armorNum};
  // Kinds 1 to 3 become the indexes 0 to 2, so the array must keep the order of
  // PlaneEquipmentType.
  return EntryAt(slots, eType - 1);
}

int32_t PlaneData::GetEquipmentGroupId(int32_t eType, int32_t index) const {
  return EntryAt(PlaneSlotGroups(eType), index);
}

PlaneParts PlaneData::GetEquipmentByType(int32_t eType, int32_t equipmentCount) const {
  PlaneParts slots;
  for (int32_t slot = 1; slot <= equipmentCount; ++slot) {
    // With 4 slots asked for and 2 unlocked, slots 1 and 2 give their part or kEmptySlot, and 3
    // and 4 give kLockedSlot, even if a part is recorded there.
    const bool unlocked = slot <= GetEquipmentSoltNumByType(eType);
    auto part = FirstWhere(equipmentDatas, [&](const auto& fitted) {
      return unlocked && fitted->equipmentType == eType && fitted->equipmentStatus == slot;
    });
    if (!part) {
      // A placeholder that is not added to `equipmentDatas`. Its status keeps the default kSpare,
      // so the slot can be told only from its position in the result.
      part = MakeShared<PlaneEquipmentData>();
      part->equipmentId = unlocked ? PlaneEquipmentData::kEmptySlot : PlaneEquipmentData::kLockedSlot;
      part->equipmentType = eType;
      // Slots count from 1, groups from 0.
      part->equipmentGroup = GetEquipmentGroupId(eType, slot - 1);
    }
    slots.push_back(part);
  }
  return slots;
}

void PlaneData::UpdateEquipmentData(const PlaneEquipmentData& ped) {
  // Only the status of a part that is already fitted changes; an unknown id is ignored.
  const auto part =
      FirstWhere(equipmentDatas, [&](const auto& each) { return each->equipmentId == ped.equipmentId; });
  if (part) part->equipmentStatus = ped.equipmentStatus;
}

void PlaneData::UpdateTalentData(const PlaneTalentData& ptd) {
  // The id is that of one level's row, so a record with the next level's id matches nothing here.
  const auto talent =
      FirstWhere(talentDatas, [&](const auto& each) { return each->talentId == ptd.talentId; });
  if (talent) talent->talentNum = ptd.talentNum;
}

}  // namespace game
