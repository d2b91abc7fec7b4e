#pragma once

#include <charconv>
#include <concepts>
#include <optional>
#include <string>
#include <string_view>

namespace game {

// Texts are UTF-8. What a player or the server counts is UTF-16: a character beyond U+FFFF counts as two
// units and is never cut in half. Bytes that are no UTF-8 read as U+FFFD.
char32_t NextCharacter(std::string_view& text);  // takes it off the text, which must not be empty
void AppendCharacter(std::string& text, char32_t character);
bool IsUtf8(std::string_view text);
std::u16string ToUtf16(std::string_view text);
std::string ToUtf8(std::u16string_view text);
size_t LengthOf(std::string_view text);  // in UTF-16 units
// `count` units from `start` on; a character that is only half inside is left out.
std::string_view CutText(std::string_view text, size_t start, size_t count = std::string_view::npos);

// The Chinese code page 936. What it lacks becomes "?".
std::string ToCodePage936(std::string_view text);
std::string FromCodePage936(std::string_view bytes);

std::string_view TrimBlanks(std::string_view text);

// The whole text as a number, or null. A sign and outer blanks may stand there; the language of the device
// has no say.
template <class T>
requires std::integral<T> || std::floating_point<T> std::optional<T> ParseNumber(std::string_view text) {
  text = TrimBlanks(text);
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  if constexpr (std::floating_point<T>) {
    if (text.find_first_not_of("0123456789.-+eE") != text.npos) return std::nullopt;  // "inf" is no number
  }
  T value = {};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return value;
}

}  // namespace game
