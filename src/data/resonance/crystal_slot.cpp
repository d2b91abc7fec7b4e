/*
 * Turns the price texts of a locked slot into the one way of paying that fits what the player owns
 * now. ReadCrystalPrice parses each text, and ChooseUnlockWay picks between the two and words the
 * result.
 */
#include "data/resonance/crystal_slot.h"

#include "data/items/cost.h"
#include "data/items/item_info.h"
#include "enums/items.h"
#include "shell/texts.h"
#include "tables/rules/skills.h"

namespace game {
namespace {

std::string_view DescriptionKey(std::span<const std::string_view> keys, size_t index) {
  if (index < keys.size()) return keys[index];
  LogInfo("Error! index is out of boundary, index = ", index);
  return "";
}

}  // namespace

Reward ReadCrystalPrice(std::string_view text) {
  const auto numbers = ReadIds(text);
  return numbers.size() < 3 ? Reward() : Reward{numbers[0], numbers[1], numbers[2]};
}

CrystalUnlockWay ChooseUnlockWay(std::string_view first, std::string_view second,
                                 std::span<const std::string_view> keys) {
  const Reward price = ReadCrystalPrice(first), fallback = ReadCrystalPrice(second);
  const auto kind = static_cast<EItemType>(price.kind);
  if (kind == EItemType::Diamond) return {1, price, TextOf(DescriptionKey(keys, 0), price.count)};
  const std::string name(GetCommonItemInfo(price.kind, price.id).myName);
  // If 5 items are asked and the player has 3, a second price of 100 gives way 2, worded with 5,
  // the item's name and 100.
  if (kind == EItemType::NormalItem && (second.empty() || Cost(price).Enough())) {
    return {1, price, TextOf(DescriptionKey(keys, 0), price.count, name)};
  }
  // The default way still carries number 1, so only its empty description tells that there is
  // nothing to pay with.
  if (fallback == Reward()) return {};
  return {2, fallback, TextOf(DescriptionKey(keys, 1), price.count, name, fallback.count)};
}

}  // namespace game
