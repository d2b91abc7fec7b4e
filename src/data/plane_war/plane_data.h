#pragma once

#include <array>
#include <span>
#include <string>
#include <vector>

#include "engine/base/shared.h"

namespace game {

struct airShipArmsTemplateVO;
struct airShipLvlTemplateVO;
struct airShipTalentLvlTemplateVO;

enum class PlaneEquipmentType : int32_t { MAIN_GUN = 1, SECOND_GUN, THIRD_GUN };  // the third is armour
enum class PlaneTalentType : int32_t { FIRE = 1, ARMOR, MOTOR };

struct PlaneTalentData : Record {
  // Its two properties, now or with the values of a higher level. Empty for a lower or unknown one.
  std::array<std::string, 2> TalentDataToString(int32_t planned_id) const;

  int32_t talentId = 0;  // the row of its level; the next level has the next id
  int32_t talentType = 0;
  int32_t talentNum = 0;
  Ptr<const airShipTalentLvlTemplateVO> talentTempDatas;
};

// A part, or a slot without one.
struct PlaneEquipmentData : Record {
  static constexpr int32_t kEmptySlot = -1, kLockedSlot = -2;  // ids
  static constexpr int32_t kSpare = 0, kNotOwned = -1;         // statuses

  int32_t equipmentId = 0;
  int32_t equipmentType = 0;
  int32_t equipmentStatus = kSpare;  // of a fitted part: its slot, from 1
  int32_t equipmentGroup = 0;        // a slot takes only parts of its group
  Ptr<const airShipArmsTemplateVO> equipmentTempDatas;
};
using PlaneParts = std::vector<Shared<PlaneEquipmentData>>;

// The group of each slot of a kind; empty for an unknown kind.
std::span<const int32_t> PlaneSlotGroups(int32_t eType);

// The player's airship. Its model is shown by widgets/stage/plane_model.h.
struct PlaneData {
  Shared<PlaneTalentData> GetTalentDataByType(int32_t tType) const;  // null without such a line
  int32_t GetTalentNumByType(int32_t tType) const;
  int32_t GetEquipmentSoltNumByType(int32_t eType) const;  // the unlocked ones
  int32_t GetEquipmentGroupId(int32_t eType, int32_t index) const;
  PlaneParts GetEquipmentByType(int32_t eType, int32_t equipmentCount) const;  // one entry a slot

  void UpdateEquipmentData(const PlaneEquipmentData& ped);
  void UpdateTalentData(const PlaneTalentData& ptd);
  void ClearData() { *this = {}; }

  int32_t planeId = 0;  // level and stars in one
  int64_t power = 0;
  int32_t surplusTalent = 0;  // points to spend
  std::vector<Shared<PlaneTalentData>> talentDatas;
  PlaneParts equipmentDatas;  // the fitted ones
  Ptr<const airShipLvlTemplateVO> planeTempDatas;
};

}  // namespace game
