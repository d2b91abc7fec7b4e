/*
 * Ranks and rates the entries of the bag. Fragments build their sort key anew on each call, while
 * equipment sorts by values that UpdateSortValue has stored, so it must be called again after a
 * change of level or wearer. EquipBagListSortFunc takes only the wearer's value from there.
 */
#include "data/bag/bag_entries.h"

#include "data/bag/refine.h"
#include "data/heroes/hero_order.h"
#include "data/heroes/hero_queries.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"

namespace game {

std::optional<Deadline> ItemDataInfo::GoodUntil() const {
  if (!itemTemplateVO || itemBagInfo->itemId != StaticDataCenter::GetConstVO()->petEssenceID)
    return std::nullopt;
  return Deadline::At(itemBagInfo->getTime + itemTemplateVO->lasttime);
}

std::tuple<bool, bool, int64_t, int64_t, int64_t> FragmentDataInfo::Order() const {
  if (!fragmentTemplateVO) return {true, true, 0, 0, 0};
  // False sorts before true, so stacks that can be composed lead; the negated fields then put the
  // higher grade, id and count first.
  return {false, !CanCompose(), -int64_t{fragmentTemplateVO->grade}, -int64_t{fragmentTemplateVO->equipID},
          -int64_t{fragmentBagInfo->count}};
}

// One point of attack counts as much as 10 hit points, one of armour or resistance as much as 2.5.
int32_t EquipDataInfo::GetEquipPower() const {
  const EquipTemplateVO& row = *equipTemplateVO;
  const int32_t lv = equipBagInfo ? equipBagInfo->lv : 0;
  // The halves are cut off separately for armour and resistance: 3 points of one give 5 * 3 / 2 =
  // 7.
  return 10 * (row.attack + lv * row.attackUp) + row.hp + lv * row.hpUp +
         5 * (row.armor + lv * row.armorUp) / 2 + 5 * (row.magicResistance + lv * row.magicResistanceUp) / 2;
}

// One number to compare by: what counts more stands in higher bits.
void EquipDataInfo::UpdateSortValue() {
  const int64_t worn = equipBagInfo->heroKey > 0, grade = equipTemplateVO->grade, level = equipBagInfo->lv;
  const int64_t position = 10 - equipTemplateVO->equipType;  // the first one leads
  // Position has 6 bits, level 10 and grade 5, so a level must stay below 1024 and a grade below
  // 32. A worn piece of grade 4, level 10 and type 2 gives 2097152 + 262144 + 640 + 8 = 2359944.
  sortValue = worn << 21 | grade << 16 | level << 6 | position;
  const auto wearer =
      equipBagInfo->heroKey != 0 ? HeroQueries::GetHeroDataByHeroKey(equipBagInfo->heroKey) : nullptr;
  ownHeroSortValue = wearer ? HeroOrder::CalculateHeroSortValue(*wearer) : 0;
}

bool EquipDataInfo::EquipBagListSortFunc(const Shared<EquipDataInfo>& a, const Shared<EquipDataInfo>& b) {
  const auto rank = [](const EquipDataInfo& piece) {
    const EquipBagInfo& info = *piece.equipBagInfo;
    // The greatest rank comes first, so the type is negated to let lower types lead.
    return std::tuple(info.heroKey != 0 ? piece.ownHeroSortValue : 0, -piece.equipTemplateVO->equipType,
                      piece.equipTemplateVO->grade, EquipRefine::GetEquipRefineLev(info.key), info.lv,
                      info.equipId);
  };
  return rank(*a) > rank(*b);
}

}  // namespace game
