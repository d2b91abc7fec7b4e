#pragma once

#include <optional>
#include <string_view>

#include "engine/base/math.h"

// The game's colours by their roles. Layouts write the same names in lower camel case: "onDark".
namespace game::palette {

inline constexpr Color kText = Color::Hex(0x3B2A33);
inline constexpr Color kQuiet = Color::Hex(0x6E5648);
inline constexpr Color kGain = Color::Hex(0x35692C);
inline constexpr Color kLack = Color::Hex(0xB02A1E);
inline constexpr Color kOnDark = Color::Hex(0xFFF8E8);
inline constexpr Color kQuietOnDark = Color::Hex(0xD8C7DC);
inline constexpr Color kGainOnDark = Color::Hex(0xA9D98A);
inline constexpr Color kLackOnDark = Color::Hex(0xFF9A85);
inline constexpr Color kGold = Color::Hex(0xEFAE3C);

// "gain", or "shadow 60%" with an alpha.
std::optional<Color> Find(std::string_view name);

// A colour from tables or servers, which know nothing of paper, in the game's inks: dark ones on paper, light
// ones on a dark ground.
Color Ink(Color color, bool on_paper);

}  // namespace game::palette
