#pragma once

#include "data/pantheon/attr_block.h"
#include "protocol/pantheon.h"
#include "tables/rows/pantheon.h"

// What the tables say of a statue's part at a level and a star.
namespace game {

Ptr<const statuePartsLvTemplateVO> PartLevelRow(int32_t partId, int32_t level);
Ptr<const statuePartsStarTemplateVO> PartStarRow(int32_t partId, int32_t star);

// So far, what the next stage adds, and the chance that a try counts double.
struct PartStarAttrs {
  int32_t bonus, growth, crit;
  bool operator==(const PartStarAttrs&) const = default;
};
PartStarAttrs GetPartCurAttrs(const statuePartsStarTemplateVO& row, int32_t upStarProgress);
int32_t GetProPoint(const statuePartsStarTemplateVO& row, int32_t step);  // 0 beyond steps 0 to 8

// What its stars add to a part's level attributes, in the scale of the constant `chance`.
int32_t GetPartBonus(const PartInfoNData& part);

// The attributes of `now`, each with its value in `next`; without `next` that value is -1.
struct ScaledLevel {
  Ptr<const statuePartsLvTemplateVO> row;
  int32_t bonus = 0;
};
std::vector<PartUpLvBaseAttrBlock> PartLevelAttrs(ScaledLevel now, ScaledLevel next = {});

// All extra attributes of a part, open as far as its level reaches.
std::vector<PartUpLvAppendAttrBlock> PartExtraAttrs(const statuePartsTemplateVO& row,
                                                    Ptr<const PartInfoNData> installed);

}  // namespace game
