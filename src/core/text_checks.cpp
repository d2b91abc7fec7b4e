/*
 * Measures, shortens and checks text. Width and the Chinese ending are judged on UTF-16 units, the
 * address and number checks on single bytes, where anything outside ASCII fails. TruncateString
 * sums DisplayWidth character by character, so both follow the same measure.
 */
#include "core/text_checks.h"

#include <algorithm>

#include "engine/text.h"

namespace game::MUtils {
namespace {

bool IsAsciiDigit(char c) { return c >= '0' && c <= '9'; }
bool IsAsciiLetterOrDigit(char c) {
  return IsAsciiDigit(c) || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
}
bool IsDomainCharacter(char c) { return IsAsciiLetterOrDigit(c) || c == '_' || c == '-' || c == '.'; }
bool IsMailboxCharacter(char c) { return IsDomainCharacter(c) || c == '+' || c == '%'; }

// Words of such characters with single dots between them.
bool IsDotted(std::string_view text, bool (*allowed)(char)) {
  // all_of passes an empty text, so emptiness is tested first; front and back also need at least
  // one character.
  return !text.empty() && std::ranges::all_of(text, allowed) && text.front() != '.' && text.back() != '.' &&
         text.find("..") == text.npos;
}

}  // namespace

int32_t DisplayWidth(std::string_view text) {
  int32_t width = 0;
  // A character that takes two surrogate units counts 4.
  for (const char16_t unit : ToUtf16(text)) width += unit > 254 ? 2 : 1;
  return width;
}

// The suffix is not counted, so the result can be wider than `max_width`. With a limit of 3, two
// Latin letters and a Chinese character measure 4, and the cut falls after the letters.
std::string TruncateString(std::string_view orgText, int32_t max_width, std::string_view suffix) {
  int32_t width = 0;
  for (std::string_view rest = orgText; !rest.empty();) {
    const size_t start = orgText.size() - rest.size();
    NextCharacter(rest);
    width += DisplayWidth(orgText.substr(start, orgText.size() - rest.size() - start));
    if (width > max_width) return std::string(orgText.substr(0, start)).append(suffix);
  }
  return std::string(orgText);
}

// Only the last unit counts, so a full stop after Chinese text gives false.
bool EndsInChinese(std::string_view text) {
  const std::u16string units = ToUtf16(text);
  return !units.empty() && units.back() >= 0x4E00 && units.back() <= 0x9FA5;
}

bool IsEmailAddress(std::string_view text) {
  // The split is at the first @. A second one lands in the domain, where it is not allowed.
  const size_t at = text.find('@');
  if (at == text.npos) return false;
  const std::string_view name = text.substr(0, at), domain = text.substr(at + 1);
  return IsDotted(name, IsMailboxCharacter) && IsDotted(domain, IsDomainCharacter) &&
         domain.find('.') != domain.npos;
}

// The length is tested first, so that text[0] exists.
bool IsTelePhone(std::string_view text) { return text.size() == 11 && text[0] == '1' && IsNumber(text); }

bool IsNumber(std::string_view text) { return std::ranges::all_of(text, IsAsciiDigit); }

}  // namespace game::MUtils
