#pragma once

#include <string_view>
#include <vector>

namespace game {

// The pieces between separators. `empty` says whether empty ones count.
enum class EmptyPieces { Kept, Dropped };
std::vector<std::string_view> Split(std::string_view text, char separator, EmptyPieces empty);
std::vector<std::string_view> SplitAtAny(std::string_view text, std::string_view separators,
                                         EmptyPieces empty = EmptyPieces::Kept);
// At any line end; a last one begins no further line.
std::vector<std::string_view> SplitLines(std::string_view text);

}  // namespace game
