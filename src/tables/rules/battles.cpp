#include "tables/rules/battles.h"

#include <cmath>
#include <limits>

#include "core/split.h"
#include "engine/base/math.h"
#include "engine/text.h"
#include "tables/rows/elite_copy.h"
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
    if (std::abs(near - power) >= distance) continue;
    row = &candidate;
    distance = std::abs(near - power);
    counted = near;
  }
  if (!row || row->ID < 1 || row->difficultyNum.size() != 2) return 100;
  const int64_t low = row->battleNum[0], high = row->battleNum[1];
  const auto least = static_cast<float>(row->difficultyNum[0]),
             most = static_cast<float>(row->difficultyNum[1]);
  const float share = high > low ? static_cast<float>(counted - low) / static_cast<float>(high - low) : 0;
  return TruncTo<int32_t>(std::nearbyint(row->weakenNum * (least + share * (most - least))));
}

BattleNormalSetVO EliteWave(const BattleNormalSetVO& wave) {
  BattleNormalSetVO own = wave;
  for (const BattleEliteCopyTemplateVO& row : BattleEliteCopyTemplateVODataCenter::All()) {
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

std::vector<const hardConfigureTemplateVO*> NightmareSteps(int32_t wave) {
  std::vector<const hardConfigureTemplateVO*> steps;
  const auto details = hardDetailsTemplateVODataCenter::GetTemplateVO(wave, true);
  if (!details) return steps;
  for (const hardConfigureTemplateVO& step : hardConfigureTemplateVODataCenter::All()) {
    if (step.waveID != wave) continue;
    steps.push_back(&step);
    if (static_cast<int32_t>(steps.size()) == details->hurdleNum) break;
  }
  return steps;
}

std::vector<Reward> ReadRewards(std::string_view text) {
  std::vector<Reward> rewards;
  for (const std::string_view entry : Split(text, '|', EmptyPieces::Dropped)) {
    const auto pieces = Split(entry, ',', EmptyPieces::Kept);
    if (pieces.size() != 3) continue;
    const auto kind = ParseNumber<int32_t>(pieces[0]), id = ParseNumber<int32_t>(pieces[1]),
               count = ParseNumber<int32_t>(pieces[2]);
    if (kind && id && count) rewards.push_back({*kind, *id, *count});
  }
  return rewards;
}

}  // namespace game
