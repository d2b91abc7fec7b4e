/*
 * Works out what a part is worth at its level and star, purely from table rows and without state
 * of its own. A level row holds up to three attributes, and a star row holds the bonus that scales
 * them. GetPartBonus supplies that bonus, callers pair it with a level row in a ScaledLevel, and
 * PartLevelAttrs multiplies the two.
 */
#include "data/pantheon/part_growth.h"

#include "tables/rows/base.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

// Rows are keyed by part and step together: part 12 at level 5 is row 1205. Levels and stars must
// stay below 100, or they run into the next part's rows.
constexpr int32_t kRowsPerPart = 100;

std::array<AttrBlock, 3> LevelColumns(const statuePartsLvTemplateVO& row) {
  return {{{row.pro1, row.type1, row.value1, row.show1},
           {row.pro2, row.type2, row.value2, row.show2},
           {row.pro3, row.type3, row.value3, row.show3}}};
}

int32_t ScaledValue(const ScaledLevel& level, size_t column) {
  // The 64-bit constant widens the product before the division, which drops the fraction. With a
  // constant of 1000 and a bonus of 50, a value of 210 becomes 220.
  const int64_t chance = StaticDataCenter::GetConstVO()->chance;
  return static_cast<int32_t>(LevelColumns(*level.row)[column].propertyValue * (chance + level.bonus) /
                              chance);
}

}  // namespace

Ptr<const statuePartsLvTemplateVO> PartLevelRow(int32_t partId, int32_t level) {
  return statuePartsLvTemplateVODataCenter::GetTemplateVO(partId * kRowsPerPart + level, false);
}

Ptr<const statuePartsStarTemplateVO> PartStarRow(int32_t partId, int32_t star) {
  return statuePartsStarTemplateVODataCenter::GetTemplateVO(partId * kRowsPerPart + star, false);
}

// The last stage reached wins, so stages must be in ascending order. With base 100 and values 10
// and 30 at progress 5 and 10, progress 7 gives bonus 110 and growth 20.
PartStarAttrs GetPartCurAttrs(const statuePartsStarTemplateVO& row, int32_t upStarProgress) {
  const auto stages = row.stages();
  PartStarAttrs attrs = {row.baseValue, stages[0].value, stages[0].citicalHitRate};
  // Stops one short of the end because each pass also reads the following stage.
  for (size_t i = 0; i + 1 < stages.size(); ++i) {
    if (upStarProgress < stages[i].stage) continue;
    attrs = {row.baseValue + stages[i].value, stages[i + 1].value - stages[i].value,
             stages[i + 1].citicalHitRate};
  }
  return attrs;
}

int32_t GetProPoint(const statuePartsStarTemplateVO& row, int32_t step) {
  const auto stages = row.stages();
  if (step < 0 || static_cast<size_t>(step) > stages.size()) return 0;
  // Stage values are totals above the base, so only one is added, never a sum of them.
  return row.baseValue + (step == 0 ? 0 : stages[step - 1].value);
}

int32_t GetPartBonus(const PartInfoNData& part) {
  const auto row = PartStarRow(part.partCode, part.partStar);
  return row ? GetPartCurAttrs(*row, part.starPlan).bonus : 0;
}

std::vector<PartUpLvBaseAttrBlock> PartLevelAttrs(ScaledLevel now, ScaledLevel next) {
  std::vector<PartUpLvBaseAttrBlock> blocks;
  if (!now.row) return blocks;
  const auto columns = LevelColumns(*now.row);
  for (size_t i = 0; i < columns.size(); ++i) {
    // Type 0 marks an unused column. The next value comes from the same column, so both rows must
    // list their attributes in the same order.
    if (columns[i].propertyType == 0) continue;
    blocks.push_back({columns[i], next.row ? ScaledValue(next, i) : -1});
    blocks.back().propertyValue = ScaledValue(now, i);
  }
  return blocks;
}

std::vector<PartUpLvAppendAttrBlock> PartExtraAttrs(const statuePartsTemplateVO& row,
                                                    Ptr<const PartInfoNData> installed) {
  std::vector<PartUpLvAppendAttrBlock> blocks;
  for (size_t i = 0; i < std::min(row.extraAtt.size(), row.extraLv.size()); ++i)
    blocks.push_back({AttrBlock::Parse(row.extraAtt[i]), installed && installed->partLv >= row.extraLv[i],
                      row.extraLv[i]});
  return blocks;
}

}  // namespace game
