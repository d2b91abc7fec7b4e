/*
 * Decides whether a stone passes the sale filter, looks up its price, and shortens a list of
 * attribute names to one line. A stone has to pass each part of the filter, while the values
 * inside one part are alternatives. Nothing here changes the stone or the filter.
 */
#include "features/soul_gear/sale_rules.h"

#include <algorithm>

#include "core/text_checks.h"
#include "data/mirror.h"
#include "engine/format.h"
#include "engine/text.h"

// Which soul stones are chosen for a sale, and what they bring.
namespace game::soul_gear {
namespace {

bool HasAny(const Shared<List<Shared<AddAtt>>>& attributes, const std::vector<int32_t>& ids) {
  return std::ranges::any_of(ItemsOf(attributes),
                             [&](const auto& one) { return std::ranges::count(ids, one->attid) > 0; });
}

}  // namespace

bool SaleFilter::IsActive() const {
  return !positions.empty() || !stars.empty() || !assistant_counts.empty() || !main.empty() ||
         !wanted.empty() || !unwanted.empty();
}

// An inactive filter takes nothing, so callers test IsActive first. One wanted attribute is
// enough, and one unwanted attribute rules the stone out.
bool SaleFilter::Takes(const YuHunData& gear) const {
  const SecStoneConfigureTemplateVO& row = *gear.templateData;
  const YuhunInfoBean& record = *gear.serverData;
  const auto fits = [](const std::set<int32_t>& chosen, int32_t own) {
    return chosen.empty() || chosen.contains(own);
  };
  const auto assistants = static_cast<int32_t>(ItemsOf(record.assistantAddAtt).size());
  return IsActive() && (set == kEverySet || set == row.typeID) && fits(positions, row.position) &&
         fits(stars, row.starLv) && !gear.IsLocked() && fits(assistant_counts, std::max(1, assistants)) &&
         (main.empty() || HasAny(record.mainAddAtt, main)) &&
         (wanted.empty() || HasAny(record.assistantAddAtt, wanted)) &&
         !HasAny(record.assistantAddAtt, unwanted);
}

// The id of a price is made of the stone's set, position, stars and level.
int64_t SaleValue(const YuHunData& gear) {
  const SecStoneConfigureTemplateVO& row = *gear.templateData;
  // Set 3, position 2, 5 stars and level 7 give 32507, as the level takes two digits.
  const std::string id =
      Format("{0}{1}{2}{3:D2}", row.typeID, row.position, row.starLv, gear.serverData->yuhunLv);
  const auto sale =
      SecStoneSaleTemplateVODataCenter::GetTemplateVO(ParseNumber<int32_t>(id).value_or(0), false);
  // A stone without a price row counts as 0.
  return sale ? sale->saleNum : 0;
}

std::string SummaryOf(const std::vector<SummaryPart>& parts) {
  constexpr int32_t kMaxWidth = 35;
  std::string summary;
  int32_t width = 0;
  for (const auto& [name, color] : parts) {
    const std::string_view separator = summary.empty() ? "" : " | ";
    // Measured before colouring, so the colour marks take no width. Names of 12, 15 and 10 reach
    // 12, 30 and 43, so dots replace the third.
    width += MUtils::DisplayWidth(Join(separator, name));
    if (width > kMaxWidth) return summary + "...";
    summary += Join(separator, color ? MUtils::Colored(*color, name) : name);
  }
  return summary;
}

}  // namespace game::soul_gear
