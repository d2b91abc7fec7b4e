#pragma once

#include <string_view>

#include "data/items/rewards.h"
#include "protocol/elisitcopy.h"

namespace game {
enum class EnumEliteCopyCardType : int32_t;
}

// An expedition leads from layer to layer. Each is a board of cards that lie face down: boxes, monsters,
// omens, and the lord, who has to be beaten before the next layer opens. Turning a card costs provisions.
// Messages and tables call this the elite copy, provisions "tili", and an omen a special event.
namespace game::expedition {

constexpr int32_t kKey = 1008;  // the item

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

// The key below which it is kept that the player has read about this kind of card.
std::string_view TipOf(EnumEliteCopyCardType kind);

}  // namespace game::expedition
