#pragma once

namespace game {

inline bool IsBlank(char32_t c) { return c == ' ' || c == '\t' || c == 0x3000 || c == 0x200B; }

// Whether a line may end between two neighbours: after blanks and hyphens, and beside each Chinese or
// Japanese character, where closing marks never begin a line and opening ones never end it.
bool CanBreakBetween(char32_t before, char32_t after);

// Of their size. Before letters shrink further, one line becomes two, and long words are cut.
constexpr float kReadableShare = 0.7f;

}  // namespace game
