#pragma once

#include <string_view>

#include "data/items/rewards.h"
#include "enums/modes.h"
#include "protocol/elisitcopy.h"

namespace game::expedition {

constexpr int32_t kKey = 1008;  // as an item

// What so many fragments of keys are worth.
struct Keys {
  int32_t whole = 0, loose = 0, needed = 0;  // for a whole one
};
Keys KeysOf(int32_t fragments);

List<int32_t> FaceDown(const List<Shared<CheckpointBoxBean>>& cards);

// What beating a card brings. Its drops can be won once.
struct Spoils {
  int32_t provisions = 0;
  Rewards drops = {};
};
Spoils SpoilsOf(const CheckpointBoxBean& card, int32_t layer);

// Under which the explanation of this kind of card is remembered as read.
std::string_view TipOf(EnumEliteCopyCardType kind);

}  // namespace game::expedition
