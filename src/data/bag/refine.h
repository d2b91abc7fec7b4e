#pragma once

#include <array>

#include "data/bag/bag_data_center.h"
#include "protocol/equip.h"

namespace game {

struct SuccinctTemplateVO;

// A part that the server has not sent is all 0.
struct EquipRefineInfo : Record {
  Shared<EquipCurSuccinct> equipCurSuccinct =
      MakeShared<EquipCurSuccinct>();  // the roll that is not confirmed yet
  Shared<EquipFinishSuccinct> equipFinishSuccinct = MakeShared<EquipFinishSuccinct>();
};

// The open refining screen, which hears when a piece has been promoted.
class EquipRefineScreen {
 public:
  virtual ~EquipRefineScreen() = default;
  virtual void GradeRaised(const Shared<EquipRefineInfo>& info) = 0;
};

// How far the bag's equipment is refined, by its keys.
struct EquipRefine {
  static Shared<EquipRefineInfo> GetEquipRefineInfoByKey(int64_t key);  // never null
  static bool IsEquipRefine(int64_t key);
  static int32_t GetEquipRefineLev(int64_t key);
  static int32_t GetEquipmentRefineAttValue(const SuccinctTemplateVO& row, const EquipRefineInfo& info,
                                            int32_t attType);
  // What was kept in the current grade, and the most that it can become there.
  static std::array<int32_t, 4> ConfirmedValues(const EquipRefineInfo& info);
  static int32_t RaisedLimit(int32_t base, int32_t grade);

  static bool IsEquipTrained(const EquipDataInfo& entry);
  static bool IsEquipCanRefine(const EquipDataInfo& entry);  // by its grade
  static BagDataCenter::Equips GetEquipCanRefine();
  static BagDataCenter::Equips GetEquipsWorthRefining();  // of a higher grade still, for the list of choices
  // What may serve as material.
  static int32_t CountUntouchedEquips(int32_t id);  // pieces, not entries
  static int32_t CountMaterials(int32_t id);        // of a piece, or of a fragment
};

}  // namespace game
