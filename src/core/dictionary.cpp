/*
 * Turns lines of "key=value" into a dictionary, skipping lines that start with "//" or lack a key,
 * a value or the sign.
 */
#include "core/dictionary.h"

#include <algorithm>

#include "engine/text.h"

namespace game {
namespace {

std::string WithLineBreaks(std::string_view value) {
  std::string text(value);
  for (size_t at = 0; (at = text.find("\\n", at)) != text.npos;) text.replace(at, 2, "\n");
  return text;
}

}  // namespace

Dictionary ReadDictionary(std::string_view text) {
  constexpr std::string_view kByteOrderMark = "\xEF\xBB\xBF";
  if (text.starts_with(kByteOrderMark)) text.remove_prefix(kByteOrderMark.size());
  Dictionary dictionary;
  while (!text.empty()) {
    const std::string_view line = text.substr(0, text.find_first_of("\r\n"));
    // The last line may have no line end, hence the minimum. "\r\n" yields an extra empty line,
    // which is skipped.
    text.remove_prefix(std::min(line.size() + 1, text.size()));
    const size_t sign = line.find('=');
    if (line.starts_with("//") || sign == line.npos) continue;
    const std::string_view key = TrimBlanks(line.substr(0, sign)), value = TrimBlanks(line.substr(sign + 1));
    // Blanks were trimmed before "\n" is expanded, so line breaks written at the ends of a value
    // survive.
    if (!key.empty() && !value.empty()) dictionary[std::string(key)] = WithLineBreaks(value);
  }
  return dictionary;
}

}  // namespace game
