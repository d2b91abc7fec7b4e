/*
 * Cuts texts into views of their parts without copying them; Split is SplitAtAny with a single
 * separator.
 */
#include "core/split.h"

namespace game {

std::vector<std::string_view> Split(std::string_view text, char separator, EmptyPieces empty) {
  return SplitAtAny(text, {&separator, 1}, empty);
}

std::vector<std::string_view> SplitAtAny(std::string_view text, std::string_view separators,
                                         EmptyPieces empty) {
  std::vector<std::string_view> pieces;
  // With `<=` a separator at the very end yields one more empty piece: "a," gives "a" and "", if
  // empty ones are kept.
  for (size_t start = 0; start <= text.size();) {
    const size_t end = std::min(text.find_first_of(separators, start), text.size());
    if (end > start || empty == EmptyPieces::Kept) pieces.push_back(text.substr(start, end - start));
    start = end + 1;
  }
  return pieces;
}

std::vector<std::string_view> SplitLines(std::string_view text) {
  std::vector<std::string_view> lines;
  while (!text.empty()) {
    lines.push_back(text.substr(0, text.find_first_of("\r\n")));
    text.remove_prefix(lines.back().size());
    // "\r\n" goes as one line end, so it leaves no empty line between its two characters.
    text.remove_prefix(text.starts_with("\r\n") ? 2 : std::min<size_t>(text.size(), 1));
  }
  return lines;
}

}  // namespace game
