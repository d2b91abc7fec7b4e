/*
 * Works out the values that the pantheon's panels show or charge: costs, percentages, the last
 * draws, what breaking up parts asks for and yields, and the effects of a level. The functions
 * keep no state of their own and read the tables, the pantheon's state or what the caller hands
 * in. The skill functions build on each other: `SkillEffectsAt` puts the text of the skill from
 * `SkillAt` first and lets `OpenedEffects` add the rest.
 */
#include "features/pantheon/rules.h"

#include <algorithm>
#include <tuple>

#include "data/mirror.h"
#include "engine/format.h"
#include "tables/rows/base.h"
#include "tables/rows/skills.h"
#include "tables/static_data_center.h"

// The decisions of the pantheon's screens, apart from their widgets.
namespace game::pantheon {

const statueConsTemplateVO& Settings() { return *statueConsTemplateVODataCenter::GetTemplateVO(1, true); }

// Fewer than three columns give an empty cost instead of a read past the end; columns after the
// third are ignored.
Cost CostOf(std::span<const int32_t> columns) {
  return columns.size() < 3 ? Cost() : Cost(EItemType{columns[0]}, columns[1], columns[2]);
}

// Every count other than one takes the price of ten.
Cost DrawCost(int32_t draws) {
  return CostOf(draws == 1 ? Settings().statueSacrificeCons : Settings().statueSacrificeCons10);
}

// Were the tables' whole 10000, a value of 250 would read as 2.50%. The lower bound of 1 keeps a
// zero in the table from dividing.
std::string Percentage(int32_t value) {
  return Format("{0:N2}%", value * 100.0 / std::max(1, StaticDataCenter::GetConstVO()->chance));
}

Shared<Draws> LastDraws() {
  const auto draws = MakeShared<Draws>();
  for (const auto& drawn : PantheonDataCenter::State().drawPartList) {
    const auto result = draws->emplace_back(MakeShared<DrawCardResultData>());
    result->reward = drawn->rewardDataList;
    result->isFirst = drawn->isFirst == 1;
    // Without a list the new record keeps its empty one.
    if (drawn->partList) result->partList = *drawn->partList;
  }
  return draws;
}

Shared<List<Shared<PartResolveNData>>> ResolveList(const std::vector<PantheonPackPartsData>& chosen) {
  const auto list = MakeShared<List<Shared<PartResolveNData>>>();
  for (const PantheonPackPartsData& unit : chosen) {
    // Units with the same key share an entry, in the order in which they first come: keys 7, 9, 7
    // give 7 twice and 9 once.
    const auto known =
        std::ranges::find(*list, unit.partData->partKey, [](const auto& each) { return each->partKey; });
    const auto entry = known != list->end() ? *known : list->emplace_back(MakeShared<PartResolveNData>());
    entry->partKey = unit.partData->partKey;
    ++entry->num;
  }
  return list;
}

int32_t YieldOf(const std::vector<PantheonPackPartsData>& chosen) {
  int32_t sum = 0;
  for (const PantheonPackPartsData& unit : chosen) sum += unit.GetDecomposeNum();
  return sum;
}

std::vector<PantheonPackPartsData> QuickFill(const std::vector<PantheonPackPartsData>& offered,
                                             const std::vector<PantheonPackPartsData>& chosen,
                                             int32_t highest_quality, size_t room_for) {
  std::vector<PantheonPackPartsData> added;
  for (const PantheonPackPartsData& unit : offered) {
    // The room includes what is chosen already: with 5 chosen and room for 8, at most 3 are added.
    if (chosen.size() + added.size() >= room_for) break;
    if (unit.GetPartsGrade() <= highest_quality && !std::ranges::count(chosen, unit)) added.push_back(unit);
  }
  return added;
}

Cost AttemptCost(const statuePartsStarTemplateVO& row, int32_t times) {
  return Cost(row.nextType, row.itemId, row.num).Times(times);
}

// Null also when the statue has no row for this level, so callers test it.
Ptr<const SkillTemplateVO> SkillAt(int32_t statueId, int32_t level) {
  const auto row = PantheonDataCenter::GetStatueLvTmpl(statueId, level);
  return row ? SkillTemplateVODataCenter::GetTemplateVO(row->skill, false) : nullptr;
}

std::vector<std::string> SkillEffectsAt(const statueTemplateVO& statue, int32_t level) {
  std::vector<std::string> keys;
  if (const auto skill = SkillAt(statue.id, level)) keys.emplace_back(skill->descId);
  std::ranges::move(OpenedEffects(statue, 0, level), std::back_inserter(keys));
  return keys;
}

std::vector<std::string> OpenedEffects(const statueTemplateVO& statue, int32_t from, int32_t to) {
  std::vector<std::string> keys;
  // The two columns are read in pairs, as far as the shorter one goes.
  for (size_t i = 0; i < std::min(statue.extraSkillKey.size(), statue.extraLv.size()); ++i) {
    // `from` is left out and `to` counts: from 3 to 5 opens what stands at 4 and 5. So two
    // level-ups in a row never report the same effect, and starting from 0 finds all that a level
    // has reached.
    if (from < statue.extraLv[i] && statue.extraLv[i] <= to) keys.emplace_back(statue.extraSkillKey[i]);
  }
  return keys;
}

}  // namespace game::pantheon
