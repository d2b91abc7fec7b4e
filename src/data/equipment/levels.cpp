/*
 * Turns the costs of one quality's levels into running totals, so that a piece's total experience
 * alone tells its level. The other lookups go through GetLevelData and give 0 where it finds none.
 */
#include "data/equipment/levels.h"

#include <algorithm>

#include "tables/by_column.h"
#include "tables/rows/equipment.h"

namespace game {

EquipmentLevels::EquipmentLevels(int32_t quality) {
  for (const auto* row : AllBy<&EquipmentMoneyTemplateVO::weaponsGrade>(quality))
    levels_.push_back({.Level = row->theLevel1, .UpExp = row->spendExe, .materialExp = row->spendMoney});
  std::ranges::stable_sort(levels_, {}, &EquipmentLevelUpData::Level);
  int64_t total = 0;
  for (EquipmentLevelUpData& level : levels_) {
    level.IsEnd = &level == &levels_.back();
    level.MinExp = total;
    // Costs of 100, 200 and 300 give the spans 0 to 100, 100 to 300 and 300 to 300.
    level.MaxExp = total += level.IsEnd ? 0 : level.UpExp;
  }
}

Ptr<const EquipmentLevelUpData> EquipmentLevels::GetLevelData(int64_t exp, int32_t maxLv) const {
  for (const EquipmentLevelUpData& level : levels_) {
    if (level.Holds(exp) || level.Level >= maxLv) return &level;
  }
  return nullptr;
}

int32_t EquipmentLevels::GetLv(int64_t exp) const {
  const auto level = GetLevelData(exp);
  return level ? level->Level : 0;
}

int64_t EquipmentLevels::GetCurLvEXP(int64_t exp) const {
  const auto level = GetLevelData(exp);
  return level ? exp - level->MinExp : 0;
}

}  // namespace game
