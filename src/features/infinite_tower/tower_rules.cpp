/*
 * Turns floor, guard and star numbers into table rows, attributes, texts and sweep rewards. Rows
 * are found by one number that packs floor, guard and difficulty, and TiersOfSweep goes through
 * StageOf to reach those of the hardest difficulty. Apart from IsNewClimb, which reads the shared
 * tower state, results depend only on the arguments and the tables.
 */
#include "features/infinite_tower/tower_rules.h"

#include "data/heroes/hero_texts.h"
#include "data/infinite_tower/infinite_tower_data_center.h"
#include "data/mirror.h"
#include "enums/heroes.h"
#include "shell/percent.h"

namespace game::infinite_tower {

Ptr<const EndlessDekaronTemplateVO> StageOf(int32_t floor, int32_t guard, int32_t difficulty) {
  // Floor 12, guard 3 and difficulty 2 give 1232; guard and difficulty must stay single digits, or
  // keys would run into each other.
  return EndlessDekaronTemplateVODataCenter::GetTemplateVO(floor * 100 + guard * 10 + difficulty, true);
}

bool IsHighest(int32_t floor) {
  constexpr int32_t kFirstStage = 11;
  // Floor 7 is the highest when row 811, the first guard of floor 8 at difficulty 1, is absent.
  return !EndlessDekaronTemplateVODataCenter::GetTemplateVO((floor + 1) * 100 + kFirstStage, false);
}

bool IsNewClimb() {
  const InfiniteTowerState& tower = InfiniteTowerDataCenter::State();
  return tower.floorInfo->steps == 1 && tower.climbInfo->pass == 1 && tower.climbInfo->lastresult == kRuns;
}

int32_t SumOf(const Shared<List<Shared<PassStar>>>& stars) {
  int32_t sum = 0;
  for (const auto& guard : ItemsOf(stars)) sum += guard->starcount;
  return sum;
}

EmHeroAttributes AttributeOf(int32_t towerType) {
  using enum EmHeroAttributes;
  constexpr EmHeroAttributes kTypes[] = {HP,       HP,      Attack,   MagDefense, PhyDefense, Dodge,
                                         Critical, HitRate, Tenacity, Parry,      Rudov};
  // Entry 0 is the fallback for zero, negative and too large numbers, so 1 gives HP as well, 2
  // Attack and 10 Rudov.
  return kTypes[towerType > 0 && towerType < static_cast<int32_t>(std::size(kTypes)) ? towerType : 0];
}

std::string PercentOf(int32_t hundredths) { return Join("+", PercentText(hundredths)); }

std::string TextOfBonus(const AddAtt& bonus) {
  return Join(MUtils::GetHeroAttibuteName(AttributeOf(bonus.atttype), false), " ", PercentOf(bonus.attvalue));
}

SweptTiers TiersOfSweep(int32_t floor, int32_t guard, int32_t before) {
  SweptTiers swept;
  // This guard and those after him are beaten at their hardest, which brings as many stars.
  const int32_t after = before + (kGuards + 1 - guard) * kHardest;
  for (int32_t tier = 1; tier <= kGuards; ++tier) {
    const auto row = StageOf(floor, tier, kHardest);
    // A tier is paid only if this sweep crosses its threshold. From guard 2 with 2 stars before,
    // after is 2 + 2 * 3 = 8, which pays the tiers at 3 and 6 stars but not the one at 9.
    if (!row || after < tier * kStarsForTier || before >= tier * kStarsForTier) continue;
    const auto add = [&](Amount& sum, size_t index) {
      if (index >= row->layerRewards().size()) return;
      const Amount reward = row->layerRewards()[index];
      // Counts add up over the tiers while kind and id come from the latest, so a position must
      // hold the same thing in each tier.
      sum = {reward.kind, reward.id, sum.count + reward.count};
    };
    add(swept.first, 0);
    add(swept.second, 1);
  }
  return swept;
}

}  // namespace game::infinite_tower
