#include "data/bag/bag_entries.h"

#include "data/bag/refine.h"
#include "data/heroes/hero_queries.h"

namespace game {

std::tuple<bool, bool, int64_t, int64_t, int64_t> FragmentDataInfo::Order() const {
  if (!fragmentTemplateVO) return {true, true, 0, 0, 0};
  return {false, !CanCompose(), -int64_t{fragmentTemplateVO->grade}, -int64_t{fragmentTemplateVO->equipID},
          -int64_t{fragmentBagInfo->count}};
}

int32_t EquipDataInfo::GetEquipPower() const {
  const EquipTemplateVO& row = *equipTemplateVO;
  const int32_t lv = equipBagInfo ? equipBagInfo->lv : 0;
  return 10 * (row.attack + lv * row.attackUp) + row.hp + lv * row.hpUp +
         5 * (row.armor + lv * row.armorUp) / 2 + 5 * (row.magicResistance + lv * row.magicResistanceUp) / 2;
}

int64_t EquipDataInfo::GetSortValue(int32_t value, int32_t weight) {
  if (weight >= 0 && weight <= 62) return int64_t{value} << weight;
  LogError("权重应该大于等于0 小于 62  weight : ", weight);
  return 0;
}

void EquipDataInfo::UpdateSortValue() {
  sortValue = GetSortValue(10 - equipTemplateVO->equipType, 0) | GetSortValue(equipBagInfo->lv, 6) |
              GetSortValue(equipTemplateVO->grade, 16) | GetSortValue(equipBagInfo->heroKey > 0, 21);
  const auto wearer =
      equipBagInfo->heroKey != 0 ? HeroQueries::GetHeroDataByHeroKey(equipBagInfo->heroKey) : nullptr;
  ownHeroSortValue = wearer ? wearer->sortValue : 0;
}

bool EquipDataInfo::EquipBagListSortFunc(const Shared<EquipDataInfo>& a, const Shared<EquipDataInfo>& b) {
  const auto rank = [](const EquipDataInfo& piece) {
    const EquipBagInfo& info = *piece.equipBagInfo;
    return std::tuple(info.heroKey != 0 ? piece.ownHeroSortValue : 0, -piece.equipTemplateVO->equipType,
                      piece.equipTemplateVO->grade, EquipRefine::GetEquipRefineLev(info.key), info.lv,
                      info.equipId);
  };
  return rank(*a) > rank(*b);
}

}  // namespace game
