#pragma once

#include <concepts>
#include <string>
#include <string_view>
#include <vector>

namespace game {

// The pieces between separators. `empty` says whether empty ones count. They lie in the text, which must
// therefore outlive them: one that nothing holds is refused.
enum class EmptyPieces { Kept, Dropped };
std::vector<std::string_view> Split(std::string_view text, char separator, EmptyPieces empty);
std::vector<std::string_view> SplitAtAny(std::string_view text, std::string_view separators,
                                         EmptyPieces empty = EmptyPieces::Kept);
// At any line end; a last one begins no further line.
std::vector<std::string_view> SplitLines(std::string_view text);

template <std::same_as<std::string> T>
void Split(T&& text, char separator, EmptyPieces empty) = delete;
template <std::same_as<std::string> T>
void SplitAtAny(T&& text, std::string_view separators, EmptyPieces empty = EmptyPieces::Kept) = delete;
template <std::same_as<std::string> T>
void SplitLines(T&& text) = delete;

}  // namespace game
