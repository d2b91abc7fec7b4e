#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

namespace game {

// One attribute that a statue's part grants.
struct AttrBlock {
  // "property|calculation|value|display"; any other text is a block of zeros.
  static AttrBlock Parse(std::string_view text);

  std::string Name() const;
  std::string ValueText(int32_t value) const;  // "12.5%" or "1,250", by the display type
  std::array<std::string, 2> ToDisplay() const { return {Name(), ValueText(propertyValue)}; }
  std::string ToString(std::string_view format = "{0}{1}{2}") const;  // colour, name, value

  int32_t propertyType = 0;  // an EmEquipGiftsAttType
  int32_t calcType = 0;
  int32_t propertyValue = 0;
  int32_t displayType = 0;  // 1: hundredths of a percent
  std::string color = {};
};

struct PartUpLvBaseAttrBlock : AttrBlock {
  std::string ToString() const;  // "name|value|next value"
  int32_t nextLvValue = -1;      // at the highest level
};

struct PartUpLvAppendAttrBlock : AttrBlock {
  bool isOpen = false;
  int32_t openLv = 0;
};

// Sums the blocks of one property and display type, and sorts them as the screens list them.
std::vector<AttrBlock> CombineAttrBlocks(const std::vector<AttrBlock>& blocks);

}  // namespace game
