/*
 * Derives what can be known of soul gear from its server records and the tables: shown text, sort
 * orders, attribute totals, experience and the choices of the filters. MakeYuHunData joins a
 * record to its row, and the functions that take a piece read both without a check, so a piece
 * must have the two. Totals run from the attributes of each worn piece through the set bonuses to
 * MargeAddAtt, in that order. Sorting reduces each piece to a SoulKey, four numbers compared from
 * the first to the last. No state is kept between calls.
 */
#include "data/soul_gear/soul_gear.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "core/split.h"
#include "data/mirror.h"
#include "engine/base/math.h"
#include "engine/format.h"
#include "shell/texts.h"
#include "tables/by_column.h"
#include "tables/rows/base.h"
#include "tables/rows/heroes.h"
#include "tables/rules/shares.h"
#include "tables/rules/skills.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

constexpr int32_t kPercentAtt = 1, kFlatAtt = 2;
constexpr int32_t kFirstRateAtt = 25, kLastRateAtt = 28;  // shown in percent whatever their type
// A set grants its bonus from this many pieces on. It is added once, so four pieces of a set bring
// no more than two.
constexpr int32_t kPiecesOfASet = 2;

// By attribute id.
constexpr std::pair<int32_t, int32_t HeroYuHunData::*> kShownTotals[] = {
    {1, &HeroYuHunData::attack},     {2, &HeroYuHunData::armor},      {3, &HeroYuHunData::hp},
    {24, &HeroYuHunData::speed},     {25, &HeroYuHunData::suckBlood}, {26, &HeroYuHunData::thorns},
    {27, &HeroYuHunData::angerBack}, {28, &HeroYuHunData::doubleHit}};

enum class SoulOrder { StarUp, StarDown, LevelUp, LevelDown, Newest, Attribute };
struct SoulSort {
  std::string_view title;
  SoulOrder order;
  // Only SoulOrder::Attribute reads these two. An entry that names no type sorts by the flat
  // values.
  int32_t attid = 0, atttype = kFlatAtt;
};
// The position of an entry is the numeric value of its YuhunSortType, so a member added to or
// moved in the enum needs the same change here. Several entries share a title because they differ
// only in direction.
constexpr SoulSort kSoulSorts[] = {  // by YuhunSortType
    {"None", SoulOrder::StarUp},
    {"YuhunSortType_lvAndStar", SoulOrder::StarUp},
    {"YuhunSortType_lvAndStar", SoulOrder::StarDown},
    {"YuhunSortType_lvAndStar", SoulOrder::LevelUp},
    {"YuhunSortType_lvAndStar", SoulOrder::LevelDown},
    {"YuhunSortType_Type", SoulOrder::StarUp},
    {"YuhunSortType_Level", SoulOrder::LevelDown},
    {"YuhunSortType_Speed", SoulOrder::Attribute, 24},
    {"YuhunSortType_Star", SoulOrder::StarDown},
    {"YuhunSortType_ReboundDamage", SoulOrder::Attribute, 26},
    {"YuhunSortType_GainTime", SoulOrder::Newest},
    {"YuhunSortType_AngerreCover", SoulOrder::Attribute, 27},
    {"YuhunSortType_DoubleHit", SoulOrder::Attribute, 28},
    {"YuhunSortType_Vampire", SoulOrder::Attribute, 25},
    {"YuhunSortType_Attack", SoulOrder::Attribute, 1},
    {"YuhunSortType_AttackAddition", SoulOrder::Attribute, 1, kPercentAtt},
    {"YuhunSortType_PhyDefense", SoulOrder::Attribute, 2},
    {"YuhunSortType_PhyDefenseAddition", SoulOrder::Attribute, 2, kPercentAtt},
    {"YuhunSortType_Hp", SoulOrder::Attribute, 3},
    {"YuhunSortType_HpAddition", SoulOrder::Attribute, 3, kPercentAtt}};

const SoulSort& SoulSortOf(YuhunSortType type) {
  // A negative value turns into a huge index here and so falls back to entry 0, like one past the
  // end.
  const auto index = static_cast<size_t>(type);
  return kSoulSorts[index < std::size(kSoulSorts) ? index : 0];
}

template <class Visit>
void ForEachAtt(const YuHunData& gear, Visit visit) {
  for (const auto& attr : ItemsOf(gear.serverData->mainAddAtt)) visit(*attr);
  for (const auto& attr : ItemsOf(gear.serverData->assistantAddAtt)) visit(*attr);
}

using SoulKey = std::array<int64_t, 4>;

// Keys sort ascending, so a negated number puts the highest first. The id keeps its sign and
// settles ties in ascending order. Places that an order leaves out are 0 and decide nothing.
SoulKey SoulKeyOf(const YuHunData& gear, const SoulSort& sort) {
  const int64_t star = gear.templateData->starLv, level = gear.serverData->yuhunLv,
                id = gear.templateData->id;
  switch (sort.order) {
    case SoulOrder::StarUp: return {star, level, id};
    case SoulOrder::StarDown: return {-star, -level, id};
    case SoulOrder::LevelUp: return {level, star, id};
    case SoulOrder::LevelDown: return {-level, -star, id};
    // The complement reverses the order of times, as ~5 is -6 and ~9 is -10, which puts the later
    // one first. Pieces of the same time go by their key.
    case SoulOrder::Newest: return {~gear.serverData->getTime, gear.Key()};
    case SoulOrder::Attribute: break;
  }
  int64_t value = 0;
  // Main and assistant attributes add up, so 30 and 12 of the wanted one count as 42. A piece
  // without it has 0 and comes after those with a positive value.
  ForEachAtt(gear, [&](const AddAtt& attr) {
    if (attr.attid == sort.attid && attr.atttype == sort.atttype) value += attr.attvalue;
  });
  return {-value, -star, -level, id};
}

// A sign of 1 sorts ascending and -1 descending, in all four columns at once. Pieces equal in all
// of them keep their order from the list in both directions.
YuHunList SortedForSale(YuHunList list, int64_t sign) {
  std::ranges::stable_sort(list, {}, [sign](const Shared<YuHunData>& gear) {
    const auto& row = *gear->templateData;
    return SoulKey{sign * row.starLv, sign * row.typeID, sign * row.position,
                   sign * gear->serverData->yuhunLv};
  });
  return list;
}

// The pool is "row,weight|row,weight".
std::vector<const SecStoneMainProTemplateVO*> MainAttrPool(const SecStoneConfigureTemplateVO& gear) {
  std::vector<const SecStoneMainProTemplateVO*> rows;
  for (const std::string_view entry : Split(gear.mainPro, '|', EmptyPieces::Dropped)) {
    // An entry without both numbers is passed over, and so is one whose row is not found. The
    // weight is only required to be there; its value goes unused.
    const std::vector<int32_t> numbers = ReadIds(entry, ',');
    const auto row =
        numbers.size() < 2 ? nullptr : SecStoneMainProTemplateVODataCenter::GetTemplateVO(numbers[0], true);
    if (row) rows.push_back(row.Get());
  }
  return rows;
}

}  // namespace

Shared<YuHunData> MakeYuHunData(const Shared<YuhunInfoBean>& infoBean) {
  const auto gear = MakeShared<YuHunData>();
  gear->serverData = infoBean;
  gear->templateData = SecStoneConfigureTemplateVODataCenter::GetTemplateVO(infoBean->yuhunCode, true);
  // A piece without a row is never handed out, which lets the rest of the code use templateData
  // unchecked.
  return gear->templateData ? gear : nullptr;
}

std::map<int32_t, int32_t> PiecesOfSets(const WornYuHun& worn) {
  std::map<int32_t, int32_t> pieces;
  for (const auto& [position, gear] : worn) ++pieces[gear->templateData->typeID];
  return pieces;
}

std::string AddAttHelper::GetAttrVal(const AddAtt& attr) {
  // Both kinds are stored in hundredths of a percent, so 1250 is shown as 12.5%. The rate
  // attributes take this path even when their type is flat.
  if (attr.atttype == kPercentAtt || (attr.attid >= kFirstRateAtt && attr.attid <= kLastRateAtt))
    return Format("{0}%", static_cast<float>(attr.attvalue) / 100);
  return attr.atttype == kFlatAtt ? std::to_string(attr.attvalue) : "";
}

std::string AddAttHelper::GetAttrName(const AddAtt& attr) {
  // Attribute 3 reads the text propertyName3 when flat and propertyName3_2 when a percentage.
  return Localization::Get(Join("propertyName", attr.attid, attr.atttype == kPercentAtt ? "_2" : ""));
}

void AddAttHelper::ClassifyAttrsByYuHunData(const YuHunData& yuHunData, AddAttSums& sums) {
  ForEachAtt(yuHunData, [&](const AddAtt& attr) { sums[{attr.attid, attr.atttype}] += attr.attvalue; });
}

// Works in place on sums that are complete. A flat 333 with a percentage of 1250 becomes 1.125 *
// 333 = 374.625, which rounds to 375. The percentages stay in the map, so a second call on the
// same sums would raise the flat values again. A percentage without a flat value has no effect.
void AddAttHelper::MargeAddAtt(AddAttSums& sums) {
  for (auto& [key, value] : sums) {
    const auto percent = sums.find({key.first, kPercentAtt});
    if (key.second == kFlatAtt && percent != sums.end())
      value = TruncTo<int32_t>(std::floor((1 + percent->second / double{kWholeShare}) * value + 0.5));
  }
}

AddAttSums SumOfWornYuHun(const WornYuHun& worn) {
  AddAttSums sums;
  for (const auto& [position, gear] : worn) AddAttHelper::ClassifyAttrsByYuHunData(*gear, sums);
  for (const auto& [type, pieces] : PiecesOfSets(worn)) {
    const auto set = SecStoneTypeTemplateVODataCenter::GetTemplateVO(type, false);
    if (set && pieces >= kPiecesOfASet) sums[{set->pro, set->type}] += set->value;
  }
  // This must follow both loops, since a percentage applies to the flat sum of all pieces and set
  // bonuses. Merged earlier, it would miss what is added later.
  AddAttHelper::MargeAddAtt(sums);
  return sums;
}

HeroYuHunData TotalsOfWornYuHun(const WornYuHun& worn) {
  AddAttSums sums = SumOfWornYuHun(worn);
  HeroYuHunData totals;
  // The lookup inserts a 0 for an attribute that no piece has, which is harmless in this local
  // map. Percentages have already gone into the flat values and are not read here.
  for (const auto& [attid, total] : kShownTotals) totals.*total = sums[{attid, kFlatAtt}];
  return totals;
}

YuHunList SortedYuHun(YuHunList list, YuhunSortType sortType) {
  std::ranges::stable_sort(
      list, {}, [&sort = SoulSortOf(sortType)](const auto& gear) { return SoulKeyOf(*gear, sort); });
  return list;
}

YuHunList AscendingOrder(YuHunList list) { return SortedForSale(std::move(list), 1); }
YuHunList DescendingOrder(YuHunList list) { return SortedForSale(std::move(list), -1); }

std::string GetSortTypeTitle(int32_t position, YuhunSortType sortType) {
  return Localization::Get(position != 0 ? "YuhunSortType_pos" : SoulSortOf(sortType).title);
}

Ptr<const SecStoneLvlTemplateVO> GetSecStoneLvTmpl(int32_t star, int32_t lv, int32_t wareHouse) {
  using Row = SecStoneLvlTemplateVO;
  // Star, level and group together pick the row. The result is null if none fits, as for a level
  // beyond the last, and callers have to check it.
  return FirstBy<&Row::starLv, &Row::lv, &Row::wareHouseId>(star, lv, wareHouse);
}

int64_t ExperienceFrom(const YuHunData& gear) {
  const auto [star, house] = std::pair(gear.templateData->starLv, gear.templateData->wareHouseId);
  const int32_t level = gear.serverData->yuhunLv;
  const auto row = GetSecStoneLvTmpl(star, level, house), next = GetSecStoneLvTmpl(star, level + 1, house);
  if (!row) return 0;
  // Without a next row there is nothing to interpolate towards, and a requirement below 1 must not
  // reach the division below.
  if (!next || row->currentLvlUpExp < 1) return row->provideExp;
  const int64_t more = next->provideExp - row->provideExp;
  // With 100 provided at this level, 300 at the next and 50 of 200 experience gathered, the piece
  // gives 100 + 200 * 50 / 200 = 150. Multiplying first matters, because 50 / 200 alone would be 0
  // in integers.
  return row->provideExp + more * gear.serverData->yuhunExp / row->currentLvlUpExp;
}

std::vector<const SecStoneConfigureTemplateVO*> GetSecStoneConfigTmpl(int32_t type, int32_t starLv) {
  std::vector<const SecStoneConfigureTemplateVO*> rows;
  for (const auto& row : SecStoneConfigureTemplateVODataCenter::All()) {
    if (row.typeID == type && (starLv == 0 || row.starLv == starLv)) rows.push_back(&row);
  }
  return rows;
}

int32_t GetSecStoneMainProTempLevelProperty(const SecStoneMainProTemplateVO& row, int32_t level) {
  const auto added = row.levels();
  // The list starts with level 1, so level 3 adds its third number to the base value. The
  // additions are not summed up over the levels.
  return level >= 1 && static_cast<size_t>(level) <= added.size() ? row.value + added[level - 1] : 0;
}

std::vector<AddAtt> MainAttrsAtLevel(const YuHunData& gear, int32_t level) {
  std::vector<AddAtt> attrs;
  const auto pool = MainAttrPool(*gear.templateData);
  for (const auto& own : ItemsOf(gear.serverData->mainAddAtt)) {
    for (const SecStoneMainProTemplateVO* row : pool) {
      // A row belongs to an attribute only if id and type both match, since the flat and the
      // percentage form of one attribute are separate rows. An attribute without a row in the pool
      // is left out of the result.
      if (row->pro == own->attid && row->type == own->atttype)
        attrs.emplace_back(*own).attvalue = GetSecStoneMainProTempLevelProperty(*row, level);
    }
  }
  return attrs;
}

std::vector<int32_t> FilterMainAttrIds(int32_t typeId, std::span<const int32_t> positions) {
  // The set drops the repeats that many pieces of gear share and yields the ids in ascending
  // order.
  std::set<int32_t> ids;
  for (const auto& gear : SecStoneConfigureTemplateVODataCenter::All()) {
    if ((typeId != kEverySet && gear.typeID != typeId) || std::ranges::count(positions, gear.position) == 0)
      continue;
    for (const SecStoneMainProTemplateVO* row : MainAttrPool(gear)) ids.insert(row->pro);
  }
  return {ids.begin(), ids.end()};
}

std::vector<int32_t> FilterAssistantAttrIds() {
  std::set<int32_t> ids;  // the constant may list rows or attributes, so both count
  for (const int32_t id : ReadIds(StaticDataCenter::GetConstVO()->secAssistantProType, ',')) {
    if (const auto row = SecStoneAssistantProTemplateVODataCenter::GetTemplateVO(id, false))
      ids.insert(row->pro);
    ids.insert(id);
  }
  return {ids.begin(), ids.end()};
}

std::vector<YuHunRecommendData> GetYuHunRecommendData(int32_t heroId) {
  std::vector<YuHunRecommendData> sets;
  const auto row = HeroRecommendTemplateVODataCenter::GetTemplateVO(heroId, true);
  // A hero without a row gets an empty list, and a set id of 0 means that this recommendation is
  // not filled in.
  if (row && row->typeID1 != 0)
    sets.push_back(
        {SecStoneTypeTemplateVODataCenter::GetTemplateVO(row->typeID1, true), row->position1, row->key1});
  if (row && row->typeID2 != 0)
    sets.push_back(
        {SecStoneTypeTemplateVODataCenter::GetTemplateVO(row->typeID2, true), row->position2, row->key2});
  return sets;
}

}  // namespace game
