/*
 * Converts between UTF-8, UTF-16 and code page 936, and measures and cuts UTF-8 by UTF-16 units.
 * NextCharacter is the shared step: the loops take characters off a view until it is empty, and
 * since even broken input loses at least one byte each time, they come to an end.
 */
#include "engine/text.h"

#include <iconv.h>
#include <utf8/core.h>
#include <utf8/unchecked.h>

#include <algorithm>

#include "engine/base/error.h"

namespace game {
namespace {

constexpr char32_t kBroken = 0xFFFD;

// UTF-16 writes a character beyond U+FFFF as two units, a high one and a low one behind it.
constexpr bool IsHighHalf(char32_t unit) { return unit >= 0xD800 && unit < 0xDC00; }
constexpr bool IsLowHalf(char32_t unit) { return unit >= 0xDC00 && unit < 0xE000; }

// Converts as far as possible; what does not fit becomes "?".
std::string Convert(std::string_view text, const char* from, const char* to) {
  const iconv_t converter = iconv_open(to, from);
  if (converter == reinterpret_cast<iconv_t>(-1))
    throw GameError(Join("no conversion from ", from, " to ", to));
  // Three bytes for each byte of input are enough both ways: a two-byte GBK character needs at
  // most three bytes in UTF-8, and a "?" stands for at least one byte of input.
  std::string result(text.size() * 3, '\0');
  char* in = const_cast<char*>(text.data());
  size_t in_left = text.size();
  char* out = result.data();
  size_t out_left = result.size();
  // iconv stops with `in` at what it can't convert. NextCharacter then tells how many bytes to
  // skip, and the conversion goes on behind them.
  while (iconv(converter, &in, &in_left, &out, &out_left) == static_cast<size_t>(-1) && in_left > 0) {
    std::string_view rest(in, in_left);
    NextCharacter(rest);
    in += in_left - rest.size();
    in_left = rest.size();
    *out++ = '?';
    --out_left;
  }
  iconv_close(converter);
  result.resize(result.size() - out_left);
  return result;
}

}  // namespace

char32_t NextCharacter(std::string_view& text) {
  const char* next = text.data();
  uint32_t character = 0;
  const bool good =
      utf8::internal::validate_next(next, next + text.size(), character) == utf8::internal::UTF8_OK;
  // A broken sequence loses a single byte, so that a good character right behind it is still
  // found.
  text.remove_prefix(good ? next - text.data() : 1);
  return good ? character : kBroken;
}

void AppendCharacter(std::string& text, char32_t character) {
  utf8::unchecked::append(character, std::back_inserter(text));
}

bool IsUtf8(std::string_view text) { return utf8::is_valid(text.begin(), text.end()); }

std::u16string ToUtf16(std::string_view text) {
  std::u16string result;
  result.reserve(text.size());
  while (!text.empty()) {
    const char32_t c = NextCharacter(text);
    if (c < 0x10000) {
      result += static_cast<char16_t>(c);
    } else {
      // U+1F600 less 0x10000 is 0xF600; its upper bits 0x3D give 0xD83D, and the lower ten, 0x200,
      // give 0xDE00. Subtracting 0x10000 doesn't change the lower ten, so the next line takes them
      // from `c` itself.
      result += static_cast<char16_t>(0xD800 + ((c - 0x10000) >> 10));
      result += static_cast<char16_t>(0xDC00 + (c & 0x3FF));
    }
  }
  return result;
}

std::string ToUtf8(std::u16string_view text) {
  std::string result;
  result.reserve(text.size());
  for (size_t i = 0; i < text.size(); ++i) {
    char32_t c = text[i];
    if (IsHighHalf(c) && i + 1 < text.size() && IsLowHalf(text[i + 1])) {
      // The increment also consumes the low half, so the loop doesn't meet it again as a lone one.
      c = 0x10000 + ((c & 0x3FF) << 10) + (text[++i] & 0x3FF);
    } else if (IsHighHalf(c) || IsLowHalf(c)) {
      c = kBroken;
    }
    AppendCharacter(result, c);
  }
  return result;
}

size_t LengthOf(std::string_view text) {
  size_t units = 0;
  while (!text.empty()) units += NextCharacter(text) < 0x10000 ? 1 : 2;
  return units;
}

// The result points into `text`. In "a", U+1F600, "b" the units are 0, 1 to 2, and 3: two units
// from 0 give "a", and two from 2 give "b".
std::string_view CutText(std::string_view text, size_t start, size_t count) {
  // With the default count, start + count would wrap around, so such an end becomes npos.
  const size_t end = count > text.npos - start ? text.npos : start + count;
  size_t first = text.size(), last = text.size();
  size_t unit = 0;
  for (std::string_view rest = text; !rest.empty();) {
    const size_t at = text.size() - rest.size();
    const size_t next = unit + (NextCharacter(rest) < 0x10000 ? 1 : 2);
    if (unit >= start) first = std::min(first, at);
    if (next > end) {
      last = at;
      break;
    }
    unit = next;
  }
  return first < last ? text.substr(first, last - first) : std::string_view();
}

std::string ToCodePage936(std::string_view text) { return Convert(text, "UTF-8", "GBK"); }
std::string FromCodePage936(std::string_view bytes) { return Convert(bytes, "GBK", "UTF-8"); }

std::string_view TrimBlanks(std::string_view text) {
  constexpr std::string_view kBlanks = " \t\r\n\v\f";
  const size_t first = text.find_first_not_of(kBlanks);
  // Text of blanks alone gives an empty view; without this case first + 1 would be taken from
  // npos.
  return first == text.npos ? text.substr(0, 0)
                            : text.substr(first, text.find_last_not_of(kBlanks) - first + 1);
}

}  // namespace game
