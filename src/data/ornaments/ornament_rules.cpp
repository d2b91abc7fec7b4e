/*
 * Works out what screens show of ornaments and what growing, refining and composing them would
 * give. The functions keep no state: they read the static tables and, for owned copies and chips,
 * OrnamentDataCenter. The four attribute lists walk OrnamentAttribute::All() and collect their
 * lines through Add, which enforces the limit. RefineCap bounds both the refining texts and
 * RefiningOf, and IsPrecious decides what MaterialsFor may pick.
 */
#include "data/ornaments/ornament_rules.h"

#include <algorithm>
#include <limits>

#include "data/ornaments/ornament_data_center.h"
#include "enums/heroes.h"
#include "tables/by_column.h"
#include "tables/rows/base.h"
#include "tables/rows/ornaments.h"
#include "tables/static_data_center.h"

namespace game::ornaments {
namespace {

constexpr size_t kShownAttributes = 3;
constexpr int32_t kBlueGrade = 2;
// Serves both the bag query in MaterialsFor and IsPrecious, so the two agree on the grade.
constexpr int32_t kSpareGrade = 2;  // up to which ornaments are given away without asking

void Add(AttributeTexts& texts, const OrnamentAttribute& attribute, std::string now, std::string next = "") {
  // Lines after the third are dropped silently, so the order of OrnamentAttribute::All() decides
  // which ones are seen.
  if (texts.size() < kShownAttributes) texts.push_back({attribute.key, std::move(now), std::move(next)});
}

int32_t RefineBonus(const OrnamentAttribute& attribute, Ptr<const OrnamentsRefineTemplateVO> row) {
  // refine_bonus points to a column of the row, which lets one loop serve all attributes. A
  // missing row counts as a bonus of 0.
  return row ? (*row).*attribute.refine_bonus : 0;
}

}  // namespace

AttributeTexts ValuesAt(const OrnamentsTemplateVO& row, int32_t level, int32_t gained_levels) {
  AttributeTexts texts;
  for (const OrnamentAttribute& each : OrnamentAttribute::All()) {
    // The gain is linear: 5 per level over 3 levels reads "+15". An attribute whose value is 0 at
    // this level is left out whatever it would gain.
    const int32_t value = each.At(row, level), gain = row.*each.per_level * gained_levels;
    if (value != 0) Add(texts, each, each.Text(value), gain != 0 ? "+" + each.Text(gain) : "");
  }
  return texts;
}

AttributeTexts GrowthOf(const OrnamentsTemplateVO& row) {
  AttributeTexts texts;
  for (const OrnamentAttribute& each : OrnamentAttribute::All()) {
    if (row.*each.per_level != 0) Add(texts, each, each.Text(row.*each.per_level));
  }
  return texts;
}

AttributeTexts RefinedAt(const OrnamentsTemplateVO& row, int32_t refined) {
  const auto now = StaticDataCenter::GetOrnamentsRefineTemplateVO(row.ornamentsID, refined);
  AttributeTexts texts;
  for (const OrnamentAttribute& each : OrnamentAttribute::All()) {
    const int32_t bonus = RefineBonus(each, now);
    if (bonus != 0) Add(texts, each, OrnamentAttribute::PercentText(bonus));
  }
  return texts;
}

AttributeTexts RefiningFrom(const OrnamentsTemplateVO& row, int32_t refined) {
  const auto now = StaticDataCenter::GetOrnamentsRefineTemplateVO(row.ornamentsID, refined);
  // At the cap, or where the table has no further row, next is null and only the present values
  // are listed.
  const auto next = refined < RefineCap(row.grade)
                        ? StaticDataCenter::GetOrnamentsRefineTemplateVO(row.ornamentsID, refined + 1)
                        : nullptr;
  if (!next) return RefinedAt(row, refined);
  AttributeTexts texts;
  for (const OrnamentAttribute& each : OrnamentAttribute::All()) {
    const int32_t before = RefineBonus(each, now), after = RefineBonus(each, next);
    // The test is on the later value, so an attribute that first appears with the next refinement
    // is shown too, starting from 0.
    if (after != 0)
      Add(texts, each, OrnamentAttribute::PercentText(before), OrnamentAttribute::PercentText(after));
  }
  return texts;
}

// The highest level of the grade whose LimitLv the role meets, cut at upperLimit. With limits 10,
// 20 and 30 for levels 1 to 3, a role of level 25 reaches 2. No matching row gives 0, and the
// order of the rows does not matter.
int32_t ReachableLevel(int32_t grade, int32_t role_level) {
  int32_t level = 0;
  for (const OrnamentsUpTemplateVO& row : OrnamentsUpTemplateVODataCenter::All()) {
    if (row.grade == grade && row.LimitLv <= role_level) level = std::max(level, row.lv);
  }
  return std::min(level, StaticDataCenter::GetConstVO()->upperLimit);
}

Growth GrowthAfter(const OrnamentsInfo& ornament, int32_t grade, int64_t gained, int32_t reachable) {
  Growth growth{.level = ornament.lv, .experience = ornament.exp + gained};
  const auto next = StaticDataCenter::GetOrnamentsUpTemplateData(grade, ornament.lv + 1);
  // This stays the need of the level after the present one, even if several levels are gained
  // below.
  growth.needed = next ? next->exp : 0;
  if (!next) return growth;
  if (gained == 0 || ornament.lv >= reachable) {  // a full bar waits
    growth.experience = std::min<int64_t>(growth.experience, next->exp);
    return growth;
  }
  // Levels are paid from a separate remainder, so growth.experience keeps the whole sum. At level
  // 3 with 20 experience, 200 gained and needs of 100 and then 150, 220 pays for level 4 and
  // leaves 120, which is too little for 5. The result is level 4, experience 220, needed 100.
  int64_t left = growth.experience;
  for (auto row = next; row && growth.level < reachable && left >= row->exp;
       row = StaticDataCenter::GetOrnamentsUpTemplateData(grade, growth.level + 1)) {
    left -= row->exp;
    ++growth.level;
  }
  return growth;
}

bool IsPrecious(const OrnamentDataInfo& ornament) {
  // Experience ornaments are never precious. Of the others, an unrefined one of grade 2 is not,
  // while grade 3 or a single refinement is enough.
  return !ornament.IsExperience() &&
         (ornament.ornamentsTempVO->grade > kSpareGrade || ornament.OrnamentBagInfo->refinelv > 0);
}

int64_t PearlsIn(const OrnamentDataInfo& ornament) {
  const auto pearl =
      FirstBy<&OrnamentsTemplateVO::equipType>(static_cast<int32_t>(EmEquipPosition::JINGYANSHIPING));
  // The ornament's own base experience is not given back. With 1250 provided, 200 of its own and
  // 100 per pearl, 1050 / 100 makes 10. The lower bound of 1 keeps a row without experience from
  // dividing by zero.
  return pearl ? (ornament.provideExp - ornament.ornamentsTempVO->exp) / std::max(1, pearl->exp) : 0;
}

OrnamentList MaterialsFor(int64_t key) {
  OrnamentList found = OrnamentDataCenter::GetUnwornMaterialsUpToQuality(kSpareGrade, key);
  std::erase_if(found, [](const auto& each) { return IsPrecious(*each); });
  // The sort needs a middle inside the list, hence the minimum for fewer than five finds. Of 12
  // finds only the best five are put in order and the other 7 are erased.
  const auto end = found.begin() + static_cast<std::ptrdiff_t>(std::min(found.size(), kMaxMaterials));
  std::partial_sort(found.begin(), end, found.end(), OrnamentDataInfo::EnhanceChooseMaterialSortFunc);
  found.erase(end, found.end());
  return found;
}

int32_t RefineCap(int32_t grade) {
  const constantTemplateVO& constants = *StaticDataCenter::GetConstVO();
  return grade == kBlueGrade ? constants.bluerefiningLimit : constants.refiningLimit;
}

Refining RefiningOf(int32_t grade, int32_t refined, int32_t role_level) {
  Refining refining;
  // Starting from the present refinement keeps unlocked from falling below what the ornament
  // already has.
  refining.unlocked = refined;
  for (const RefineTemplateVO& row : RefineTemplateVODataCenter::All()) {
    if (row.grade == grade && row.LimitLv <= role_level)
      refining.unlocked = std::max(refining.unlocked, row.refineLv);
  }
  if (refined >= RefineCap(grade)) return refining;
  refining.step = StaticDataCenter::GetRefineTemplateData(grade, refined + 1);
  // role_level is set only when the role's level is what holds refining back. Refined 2 with the
  // next step at LimitLv 40 and a role of level 30 gives 40. Without a row for the step it repeats
  // the role's own level.
  if (refined >= refining.unlocked) refining.role_level = refining.step ? refining.step->LimitLv : role_level;
  return refining;
}

int32_t SpareCopies(const OrnamentDataInfo& ornament) {
  const OrnamentsInfo& record = *ornament.OrnamentBagInfo;
  // CountRefineMaterials includes this ornament itself if it is unworn and untouched, and it
  // cannot be its own material: 3 counted copies then leave 2.
  const bool counts_itself = record.heroKey == 0 && record.lv == 0 && record.refinelv == 0 && record.exp == 0;
  return OrnamentDataCenter::CountRefineMaterials(record.itemId) - (counts_itself ? 1 : 0);
}

std::vector<int32_t> PiecesOf(const OrnamentsTemplateVO& ornament) {
  std::vector<int32_t> ids;
  for (int32_t place = 1; place <= ornament.stack; ++place)
    ids.push_back(ornament.ornamentsID * OrnamentDataCenter::kChipIdsPerOrnament + place);
  return ids;
}

int32_t CompleteSets(const OrnamentsTemplateVO& ornament) {
  // Without pieces the loop below would never lower the maximum it starts from.
  if (ornament.stack < 1) return 0;
  int32_t sets = std::numeric_limits<int32_t>::max();
  for (const int32_t id : PiecesOf(ornament)) {
    const auto owned = OrnamentDataCenter::GetOrnamentChipsInBag(id);
    // The scarcest piece decides: counts of 4, 2 and 3 make 2 sets, and a piece that is not owned
    // makes 0.
    sets = std::min(sets, owned ? owned->OrnamentChipsInfo->count : 0);
  }
  return sets;
}

std::string_view ChanceKey(int32_t chance) {
  constexpr int32_t kLowChance = 3000, kMiddleChance = 5000;
  // Both bounds belong to the lower class: 3000 is still low, 5000 still general and 5001 high.
  if (chance <= kLowChance) return "Low_probability";
  return chance <= kMiddleChance ? "General_probability" : "High_probability";
}

}  // namespace game::ornaments
