/*
 * Does the sums behind the goal and boss displays and draws nothing. BossHpStack keeps its state
 * between calls, so Top and Trail give the result of the last Update.
 */
#include "features/battle_hud/level_score.h"

#include "battle/sim/world.h"
#include "enums/battle.h"
#include "tables/by_column.h"
#include "tables/rows/daily_trials.h"

namespace game::battle_hud {

Ptr<const DailyInstanceTemplateVO> DailyInstanceOf(const battle::BattleWorld& world) {
  if (world.setup.battleType != BattleType::DAILY_BATTLE) return nullptr;
  return FirstBy<&DailyInstanceTemplateVO::battleID>(world.setup.waveId);
}

int32_t LitStars(float progress, int32_t star2, int32_t star3) {
  // The comparison is strict, so with no time left not even the first star is lit.
  const auto passes = [&](int32_t mark) { return static_cast<float>(mark) / 10000 < progress; };
  return passes(0) + passes(star2) + passes(star3);
}

void BossHpStack::Update(float health, float seconds) {
  // While filling, the health only sets where the rise ends; afterwards the bar follows it
  // directly.
  if (filling_) shown_ += seconds / BOSS_HP_INIT_DURATION;
  filling_ = filling_ && shown_ < health;
  if (!filling_) shown_ = health;
  trail_ = std::max(shown_, trail_ - seconds * SHALLOW_SPEED);
}

// A bar that is exactly full is drawn full, not as an empty one above it.
BossHpStack::Bar BossHpStack::BarAt(float share) const {
  const float height = share * static_cast<float>(bars_);
  // With 3 bars, a share of 0.5 is a height of 1.5: index 1, half full. A height of exactly 2
  // gives index 1 with a fill of 1.
  const int32_t index = std::max(0, TruncTo<int32_t>(std::ceil(height)) - 1);
  return {index, height - static_cast<float>(index)};
}

float BossHpStack::Trail() const {
  // A trail that ends on a higher bar covers the whole top bar.
  const Bar trail = BarAt(trail_);
  return trail.index > Top().index ? 1 : trail.fill;
}

}  // namespace game::battle_hud
