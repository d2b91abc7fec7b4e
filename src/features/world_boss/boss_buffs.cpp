/*
 * Turns level ids into what a buyer needs to see: the levels are sorted by kind, then joined with
 * their share and the next level's number, share and price.
 */
#include "features/world_boss/boss_buffs.h"

#include <algorithm>

#include "tables/rows/world_boss.h"

// What strengthens the heroes against the world boss.
namespace game::world_boss {

std::vector<BossBuff> BossBuffsOf(std::span<const int32_t> ids) {
  std::vector<Ptr<const worldBossBuyBuffTemplateVO>> levels;
  for (const int32_t id : ids) {
    if (const auto level = worldBossBuyBuffTemplateVODataCenter::GetTemplateVO(id, true))
      levels.push_back(level);
  }
  std::ranges::stable_sort(levels, {}, [](const auto& level) { return level->typeID; });

  std::vector<BossBuff> buffs;
  for (const auto& level : levels) {
    const auto share = [](int32_t id) {
      const auto row = worldBossBuffTemplateVODataCenter::GetTemplateVO(id, false);
      return row ? row->value1 : 0;
    };
    BossBuff& buff = buffs.emplace_back(BossBuff{.id = level->id, .share = share(level->id)});
    const auto next = worldBossBuyBuffTemplateVODataCenter::GetTemplateVO(level->nextLvlId, false);
    // At the last level nextLevel and nextShare stay 0 and the price stays empty. The panel takes
    // nextLevel 0 as the sign that nothing is left to buy.
    if (!next) continue;
    buff.nextLevel = next->lvl;
    buff.nextShare = share(next->id);
    buff.price = Amount(next->itemType, next->itemID, next->itemNum);
  }
  return buffs;
}

}  // namespace game::world_boss
