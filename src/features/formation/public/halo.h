#pragma once

#include <cstdint>
#include <span>

namespace game {
class UISprite;
}

// A halo is the bonus that a side gets for heroes of the same camp. Tables call it the aurora.
namespace game::formation {

// The argument of the halo panel.
constexpr int32_t kOwnSide = 1, kOpposingSide = 2;

// Computes the halo of a side's heroes and shows its icon, grey if there is none.
void ShowHalo(UISprite& icon, std::span<const int32_t> heroIds, bool self);

}  // namespace game::formation
