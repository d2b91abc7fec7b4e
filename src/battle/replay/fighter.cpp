/*
 * Sets up a hero from his line-up entry and the tables, and applies losses and cures to him within
 * his limits. Both the trial in Foresee and the real bookings depend on Take changing nothing but
 * hp and shield.
 */
#include "battle/replay/fighter.h"

#include <algorithm>
#include <limits>

#include "tables/rows/heroes.h"
#include "tables/rows/skills.h"
#include "tables/rows/skins.h"
#include "tables/static_data_center.h"

namespace game::replay {
namespace {

// Stops at the ends of the range.
int64_t Sum(int64_t a, int64_t b) {
  int64_t sum;
  if (!__builtin_add_overflow(a, b, &sum)) return sum;
  // A sum overflows only when both numbers have the same sign, so the sign of one tells which end
  // was passed.
  return a > 0 ? std::numeric_limits<int64_t>::max() : std::numeric_limits<int64_t>::min();
}

}  // namespace

Fighter::Fighter(Place at, const HeroEntry& hero)
    : place(at), entry(hero), row(StaticDataCenter::GetHeroTemplate(hero.heroId)) {
  // Set before the return below, so that a hero without a row still has hit points.
  hp = maxHp = originHp = std::max<int64_t>(entry.baseHp, 0);
  buffs.reserve(16);
  if (!row) return;
  const auto skin = entry.skinId > 0 ? skinTemplateVODataCenter::GetTemplateVO(entry.skinId, false) : nullptr;
  const float scale = row->PVPscale == 0 ? 1 : StaticDataCenter::GetPercent(row->PVPscale);
  model = skin ? skin->model : row->model;
  height = skin ? static_cast<float>(skin->high) : scale * static_cast<float>(row->high);
  const auto skills = HeroSkillTemplateVODataCenter::GetTemplateVO(entry.heroId, false);
  if (skills) idle_effect = skills->skillIdleEffect;
  if (skin && skin->skillIdleEffect != 0) idle_effect = skin->skillIdleEffect;
  // The entry's own values come last and so win over the skin, which wins over the hero's row.
  if (entry.model > 0) model = entry.model;
  if (entry.height > 0) height = static_cast<float>(entry.height);
  anim.SetModel(model);
}

// The pointer leads into the vector and holds only until a buff is added or removed.
Ptr<Buff> Fighter::FindBuff(int32_t id) {
  const auto found = std::ranges::find(buffs, id, &Buff::id);
  return found == buffs.end() ? nullptr : &*found;
}

Fighter::Loss Fighter::Take(int64_t damage, int64_t cure, int64_t shieldDamage) {
  const int64_t total = Sum(damage, shieldDamage), least = isInvincible ? 1 : 0;
  Loss loss;
  loss.shield = std::clamp<int64_t>(total, -shield, 0);
  loss.hp = total - loss.shield;
  // Loss and cure count as one sum: 100 of 100 hit points, a shield of 30, damage of -50 and a
  // cure of 10 leave 90. The upper limit is raised to least, since clamp needs its limits in order
  // even when maxHp is 0.
  hp = std::clamp(Sum(std::min(hp, maxHp), Sum(loss.hp, cure)), least, std::max(maxHp, least));
  shield += loss.shield;
  return loss;
}

}  // namespace game::replay
