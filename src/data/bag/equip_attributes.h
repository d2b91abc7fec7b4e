#pragma once

#include <vector>

#include "data/bag/bag_entries.h"

namespace game {

enum class EmHeroAttributes : int32_t;

// An attribute of the bag's equipment, of which each piece has one or two.
struct EquipAttribute {
  int32_t EquipTemplateVO::*base, EquipTemplateVO::*growth;
  EmHeroAttributes type;

  int64_t ValueAt(const EquipTemplateVO& row, int32_t level) const {
    return row.*base + int64_t{row.*growth} * level;
  }
  int64_t ValueOf(const EquipDataInfo& piece) const;  // with what refining has brought
};
extern const EquipAttribute kEquipAttributes[4];
std::vector<EquipAttribute> AttributesOf(const EquipTemplateVO& row);  // a third takes the second's place

}  // namespace game
