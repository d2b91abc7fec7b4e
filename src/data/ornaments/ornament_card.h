#pragma once

#include <cstdint>

namespace game {

// What the card of an ornament is opened with: the row of a kind or that of its piece, one of the player's
// ornaments or one that was just made, or the id of a kind.
enum class OrnamentCard : int32_t { OfKind = 0, OfOwned = 1, OfPiece = 2, OfNew = 3, OfId = 4 };

}  // namespace game
