#pragma once

#include "data/soul_gear/soul_gear.h"

namespace game::soul_gear {

// What a stone reaches with this much more experience. An exact fill is the next level; at the limit, the
// experience is what it was before the last step.
struct Growth {
  int32_t level = 0, experience = 0;
  bool operator==(const Growth&) const = default;
};
Growth GrowthOf(const YuHunData& gear, int64_t gained);

Ptr<const SecStoneLvlTemplateVO> LevelRowOf(const YuHunData& gear, int32_t level);
// Whether a level after `from`, up to `to`, brings a new attribute.
bool BringsAttribute(int32_t from, int32_t to);

// What is fed first: experience stones, then the weakest and oldest.
YuHunList InFeedingOrder(YuHunList materials);

// The attributes of a stone before and after it has grown. One that is new has no old value.
struct AttributeChange {
  Shared<AddAtt> attribute;
  std::string before, after;
  bool is_new = false, has_risen = false;
};
std::vector<AttributeChange> ChangesOf(const YuHunData& before, const YuHunData& after);

}  // namespace game::soul_gear
