/*
 * Brings typed text into a form that can be used and tells the player when it can't. CodeIn and
 * CutInput both build on OneLine, while CheckTexts changes nothing and stops at the first fault.
 */
#include "widgets/texts/written_text.h"

#include <algorithm>

#include "core/text_checks.h"
#include "engine/digits.h"
#include "engine/text.h"
#include "engine/ui/input_field.h"
#include "shell/toast.h"

namespace game {

std::string OneLine(std::string_view text) {
  std::string line(TrimBlanks(text));
  std::ranges::replace(line, '\n', ' ');
  return line;
}

std::string CodeIn(const UIInput& input) {
  constexpr std::u32string_view kMarks =
      U"\u200E\u200F\u202A\u202B\u202C\u202D\u202E\u2066\u2067\u2068\u2069";
  std::string code;
  for (std::string_view rest = input.Value(); !rest.empty();) {
    const char32_t letter = NextCharacter(rest);
    if (kMarks.find(letter) == kMarks.npos) AppendCharacter(code, LatinDigit(letter));
  }
  // Trimming comes last, so blanks that stood behind a dropped mark go too.
  return OneLine(code);
}

void CutInput(UIInput& input, int32_t limit) {
  const std::string line = OneLine(input.Value());
  if (MUtils::DisplayWidth(line) > limit) input.SetValue(MUtils::TruncateString(line, limit, ""));
}

bool CheckTexts(std::initializer_list<WrittenText> texts) {
  for (const WrittenText& each : texts) {
    if (!each.text.empty() || each.missing.empty()) continue;
    Toast(each.missing);
    return false;
  }
  // An empty text that may be left out passes here as well. A line feed gets the same toast as too
  // great a width.
  for (const WrittenText& each : texts) {
    if (each.text.find('\n') == each.text.npos && MUtils::DisplayWidth(each.text) <= each.limit) continue;
    Toast(each.tooLong, each.limit);
    return false;
  }
  return true;
}

}  // namespace game
