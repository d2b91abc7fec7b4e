#pragma once

#include <limits>
#include <vector>

#include "engine/base/shared.h"

namespace game {

struct EquipmentLevelUpData {
  // The last level holds all experience beyond it.
  bool Holds(int64_t exp) const { return exp >= MinExp && (IsEnd || exp < MaxExp); }

  int64_t MinExp = 0, MaxExp = 0;  // total experience at which it and the next one begin
  int32_t Level = 0, UpExp = 0;
  int32_t materialExp = 0;  // what a piece of this level gives when it is consumed
  bool IsEnd = false;
};

// The strengthening levels of one quality, ascending. A quality that the table lacks has none.
class EquipmentLevels {
 public:
  explicit EquipmentLevels(int32_t quality);
  const std::vector<EquipmentLevelUpData>& Levels() const { return levels_; }

  // Points into this object. Null without levels.
  Ptr<const EquipmentLevelUpData> GetLevelData(int64_t exp,
                                               int32_t maxLv = std::numeric_limits<int32_t>::max()) const;
  int32_t GetLv(int64_t exp) const;
  int64_t GetCurLvEXP(int64_t exp) const;
  int32_t GetMaxLv() const { return levels_.empty() ? 0 : levels_.back().Level; }
  int64_t GetMaxExp() const { return levels_.empty() ? 0 : levels_.back().MinExp; }

 private:
  std::vector<EquipmentLevelUpData> levels_;
};

}  // namespace game
