/*
 * Reads attribute blocks from table text, words them for the screens and adds up those of a kind.
 * The wording runs through Name and ValueText, so the plain and the level-up block show a value
 * alike.
 */
#include "data/pantheon/attr_block.h"

#include <algorithm>

#include "core/split.h"
#include "engine/format.h"
#include "engine/text.h"
#include "enums/heroes.h"
#include "shell/texts.h"

namespace game {
namespace {

// Values of EmEquipGiftsAttType.
constexpr int32_t kAttrOrder[] = {101, 3, 1, 2, 22, 23, 6, 7, 4, 16, 5, 8, 9, 24, 25, 26, 27, 28};

// A type that the list lacks goes first.
ptrdiff_t DisplayPlace(const AttrBlock& block) {
  // The place -1 sorts ahead of 0, the place of type 101.
  const auto found = std::ranges::find(kAttrOrder, block.propertyType);
  return found == std::end(kAttrOrder) ? -1 : found - kAttrOrder;
}

}  // namespace

AttrBlock AttrBlock::Parse(std::string_view text) {
  // Empty fields are kept so that "3||50|1" still has four and reads as 3, 0, 50, 1.
  const auto fields = Split(text, '|', EmptyPieces::Kept);
  if (fields.size() != 4) return {};
  const auto number = [&](size_t i) { return ParseNumber<int32_t>(fields[i]).value_or(0); };
  return {number(0), number(1), number(2), number(3)};
}

std::string AttrBlock::Name() const {
  const std::string_view key = NameOf(EmEquipGiftsAttType{propertyType});
  // A type without a name is looked up by its number.
  return Localization::Get(key.empty() ? std::to_string(propertyType) : key);
}

std::string AttrBlock::ValueText(int32_t value) const {
  return displayType == 1 ? Format("{0}%", static_cast<float>(value) / 100) : Format("{0:N0}", value);
}

std::string AttrBlock::ToString(std::string_view format) const {
  return Format(format, color, Name(), ValueText(propertyValue));
}

std::string PartUpLvBaseAttrBlock::ToString() const {
  return Join(Name(), '|', ValueText(propertyValue), '|', ValueText(nextLvValue));
}

std::vector<AttrBlock> CombineAttrBlocks(const std::vector<AttrBlock>& blocks) {
  std::vector<AttrBlock> sums;
  for (const AttrBlock& block : blocks) {
    // calcType is not compared; the sum keeps the calcType and colour of the first block of its
    // kind.
    const auto sum = std::ranges::find_if(sums, [&](const AttrBlock& other) {
      return other.propertyType == block.propertyType && other.displayType == block.displayType;
    });
    if (sum == sums.end()) {
      sums.push_back(block);
    } else {
      sum->propertyValue += block.propertyValue;
    }
  }
  // Unlisted types share one place, and the stable sort leaves them in order of first appearance.
  std::ranges::stable_sort(sums, {}, DisplayPlace);
  return sums;
}

}  // namespace game
