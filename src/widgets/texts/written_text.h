#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>

namespace game {

class UIInput;

// Line feeds become spaces, and both ends are trimmed.
std::string OneLine(std::string_view text);
// A code or an ID as it was given out: keyboards may write other digits, and copies bring blanks and marks of
// direction along.
std::string CodeIn(const UIInput& input);
// Makes an input that is wider than `limit` one line of that width; a text within it stays as typed.
void CutInput(UIInput& input, int32_t limit);

// What a player has written, with the keys of the toasts that tell what is wrong with it.
struct WrittenText {
  std::string_view text;
  int32_t limit = 0;              // its greatest width; it has one line
  std::string_view tooLong;       // takes the limit
  std::string_view missing = {};  // without one the text may be left out
};
// True if all of them will do; otherwise tells the player what won't. What is missing comes first.
bool CheckTexts(std::initializer_list<WrittenText> texts);

}  // namespace game
