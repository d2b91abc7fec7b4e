#pragma once

#include <optional>
#include <set>

#include "data/items/quality.h"
#include "data/soul_gear/soul_gear.h"
#include "features/soul_gear/public/set_picker.h"

namespace game::soul_gear {

// Which stones are chosen for sale at once. A part that is empty takes all.
struct SaleFilter {
  std::set<int32_t> positions = {}, stars = {};
  std::set<int32_t> assistant_counts = {};                     // 1 also takes stones without any
  std::vector<int32_t> main = {}, wanted = {}, unwanted = {};  // attribute ids
  int32_t set = kEverySet;

  // The set only narrows what another part has chosen.
  bool IsActive() const;
  bool Takes(const YuHunData& gear) const;
};

int64_t SaleValue(const YuHunData& gear);

// "Attack | Health...": as many as fit.
struct SummaryPart {
  std::string name;
  std::optional<Color> color = {};
};
std::string SummaryOf(const std::vector<SummaryPart>& parts);

}  // namespace game::soul_gear
