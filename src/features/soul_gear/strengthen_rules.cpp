/*
 * Works out what a soul stone becomes when it is fed, leaving the stone itself as it was. GrowthOf
 * climbs level by level with the experience, taking the cost of each step from LevelRowOf, which
 * looks it up by the stone's star level and warehouse id. BringsAttribute tells whether such a
 * climb passes an unlock level, and ChangesOf compares two states of a stone for display.
 */
#include "features/soul_gear/strengthen_rules.h"

#include <algorithm>

#include "data/mirror.h"
#include "tables/rows/base.h"
#include "tables/rules/skills.h"
#include "tables/static_data_center.h"

// What a soul stone gains by being fed with others.
namespace game::soul_gear {

Ptr<const SecStoneLvlTemplateVO> LevelRowOf(const YuHunData& gear, int32_t level) {
  return GetSecStoneLvTmpl(gear.templateData->starLv, level, gear.templateData->wareHouseId);
}

Growth GrowthOf(const YuHunData& gear, int64_t gained) {
  const int32_t limit = StaticDataCenter::GetConstVO()->yuhunLevelLimit;
  Growth growth{gear.serverData->yuhunLv, gear.serverData->yuhunExp};
  // The experience already held joins the gain. With 40 held, 100 gained and steps costing 100 and
  // 80, the 140 pays for one level and 40 is left as experience.
  for (int64_t rest = gained + growth.experience; growth.level < limit; ++growth.level) {
    const auto row = LevelRowOf(gear, growth.level);
    if (!row) break;
    if (rest < row->currentLvlUpExp) {
      growth.experience = static_cast<int32_t>(rest);
      break;
    }
    rest -= row->currentLvlUpExp;
  }
  return growth;
}

bool BringsAttribute(int32_t from, int32_t to) {
  const std::vector<int32_t> levels = ReadIds(StaticDataCenter::GetConstVO()->yuhunUnlockPro, '|');
  // With levels 3|6, going from 3 to 6 counts only 6, since 3 was reached before.
  return std::ranges::any_of(levels, [&](int32_t level) { return from < level && level <= to; });
}

YuHunList InFeedingOrder(YuHunList materials) {
  std::ranges::stable_sort(materials, {}, [](const Shared<YuHunData>& gear) {
    const SecStoneConfigureTemplateVO& row = *gear->templateData;
    // False sorts before true, hence the negation. Each later field only breaks ties of those
    // before it.
    return std::tuple(!gear->IsExpStone(), row.starLv, gear->serverData->yuhunLv, row.id,
                      gear->serverData->getTime, gear->Key());
  });
  return materials;
}

std::vector<AttributeChange> ChangesOf(const YuHunData& before, const YuHunData& after) {
  std::vector<AttributeChange> changes;
  const auto add = [&](const Shared<AddAtt>& old, const Shared<AddAtt>& now) {
    const std::string value = AddAttHelper::GetAttrVal(*now);
    // A new attribute starts from zero in the unit of its present value.
    const std::string_view nothing = value.ends_with('%') ? "0%" : "0";
    changes.push_back({now, old ? AddAttHelper::GetAttrVal(*old) : std::string(nothing), value, !old,
                       !old || old->attvalue < now->attvalue});
  };
  const auto &old_main = ItemsOf(before.serverData->mainAddAtt),
             &main = ItemsOf(after.serverData->mainAddAtt);
  if (!main.empty()) add(old_main.empty() ? nullptr : old_main.front(), main.front());
  const auto& old_others = ItemsOf(before.serverData->assistantAddAtt);
  for (const auto& now : ItemsOf(after.serverData->assistantAddAtt)) {
    // Matched by id and type, so the order of the two lists does not matter.
    const auto old = std::ranges::find_if(old_others, [&](const auto& one) {
      return one->attid == now->attid && one->atttype == now->atttype;
    });
    add(old == old_others.end() ? nullptr : *old, now);
  }
  return changes;
}

}  // namespace game::soul_gear
