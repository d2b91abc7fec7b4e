#pragma once

#include <optional>
#include <string_view>

#include "engine/base/math.h"

// The game's colours by their roles. Its interface looks like sheets of light paper on a dark ground, and
// texts have other colours on either. Layouts write the same names in lower camel case: "onDark".
namespace game::palette {

inline constexpr Color kText = Color::Hex(0x3B2A33);
inline constexpr Color kQuiet = Color::Hex(0x6E5648);  // what matters less
inline constexpr Color kGain = Color::Hex(0x35692C);   // what the player wins, or has enough of
inline constexpr Color kLack = Color::Hex(0xB02A1E);   // what is missing
inline constexpr Color kOnDark = Color::Hex(0xFFF8E8);
inline constexpr Color kQuietOnDark = Color::Hex(0xD8C7DC);
inline constexpr Color kGainOnDark = Color::Hex(0xA9D98A);
inline constexpr Color kLackOnDark = Color::Hex(0xFF9A85);
inline constexpr Color kGold = Color::Hex(0xEFAE3C);

// "gain", or "shadow 60%" with an alpha.
std::optional<Color> Find(std::string_view name);

// The game's own colour that comes closest to one from a table or a server, and can be read where it is
// shown: a dark one on paper, a light one on the dark ground.
Color Ink(Color color, bool on_paper);

}  // namespace game::palette
