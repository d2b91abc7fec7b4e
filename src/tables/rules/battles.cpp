/*
 * Adapts monsters and waves to the elite transcript by table rows. EliteHpPercent turns a team's
 * power into a percentage, and EliteWave lays the mode's own settings over a normal wave.
 */
#include "tables/rules/battles.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/base/math.h"
#include "tables/rows/labyrinth.h"
#include "tables/rows/waves.h"

namespace game {

int32_t EliteHpPercent(int64_t power) {
  // A power outside every range counts as the nearest end of one.
  const BattleDifficultyTemplateVO* row = nullptr;
  int64_t distance = std::numeric_limits<int64_t>::max(), counted = power;
  for (const BattleDifficultyTemplateVO& candidate : BattleDifficultyTemplateVODataCenter::All()) {
    if (candidate.battleNum.size() != 2) continue;
    const int64_t near = std::clamp<int64_t>(power, candidate.battleNum[0],
                                             std::max(candidate.battleNum[0], candidate.battleNum[1]));
    // Strictly nearer wins, so the first of two equally near rows stays, and a range that holds
    // the power cannot be displaced.
    if (std::abs(near - power) >= distance) continue;
    row = &candidate;
    distance = std::abs(near - power);
    counted = near;
  }
  // Only the chosen row is tested here; an unusable one means 100, not the next nearest.
  if (!row || row->ID < 1 || row->difficultyNum.size() != 2) return 100;
  const int64_t low = row->battleNum[0], high = row->battleNum[1];
  const auto least = static_cast<float>(row->difficultyNum[0]),
             most = static_cast<float>(row->difficultyNum[1]);
  // Halfway through a range of 1000 to 2000 the share is 0.5; with difficultyNum 50 and 100 and a
  // weakenNum of 2 the result is 150.
  const float share = high > low ? static_cast<float>(counted - low) / static_cast<float>(high - low) : 0;
  return TruncTo<int32_t>(std::nearbyint(row->weakenNum * (least + share * (most - least))));
}

BattleNormalSetVO EliteWave(const BattleNormalSetVO& wave) {
  BattleNormalSetVO own = wave;
  for (const BattleEliteCopyTemplateVO& row : BattleEliteCopyTemplateVODataCenter::All()) {
    // The first row of the wave decides; without one the copy stays as it was.
    if (row.waveID != wave.waveID) continue;
    own.manaCap = row.manaCap;
    own.startMana = row.startMana;
    own.startRes = row.startRes;
    own.endHP = row.endHP;
    own.endMaxHP = row.endMaxHP;
    own.norRestMpInterval = row.norRestMpInterval;
    own.norRestMpNum = row.norRestMpNum;
    own.pvePlayer = row.pvePlayer;
    own.heroCountLimit = row.heroCountLimit;
    break;
  }
  return own;
}

}  // namespace game
