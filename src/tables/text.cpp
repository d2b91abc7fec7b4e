#include "tables/text.h"

#include <charconv>
#include <cstring>
#include <string>

#include "engine/text.h"

namespace game {
namespace {

constexpr std::string_view kBlank = " \t\n\v\f\r";

// The number without blanks and without a plus sign, which from_chars doesn't know.
std::string_view Trim(std::string_view text) {
  const size_t first = text.find_first_not_of(kBlank);
  if (first == text.npos) return {};
  text = text.substr(first, text.find_last_not_of(kBlank) - first + 1);
  if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
  return text;
}

template <class T>
std::optional<T> Parse(std::string_view text) {
  text = Trim(text);
  T value;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return value;
}

bool IsAscii(std::string_view text) {
  uint64_t seen = 0, next;
  for (; text.size() >= 8; text.remove_prefix(8)) {
    std::memcpy(&next, text.data(), 8);
    seen |= next;
  }
  for (const char c : text) seen |= static_cast<uint8_t>(c);
  return !(seen & 0x8080808080808080u);
}

}  // namespace

std::optional<int32_t> ParseInt(std::string_view text) {
  int32_t value = 0;  // most numbers are a few plain digits
  for (const char c : text) {
    const int digit = c - '0';
    if (digit < 0 || digit > 9 || text.size() > 9) return Parse<int32_t>(text);
    value = value * 10 + digit;
  }
  return text.empty() ? std::nullopt : std::optional(value);
}

std::optional<float> ParseFloat(std::string_view text) {
  // from_chars also reads "inf" and "nan".
  if (text.find_first_of("nN") != text.npos) return std::nullopt;
  return Parse<float>(text);
}

std::string_view CleanUtf8(std::string_view text, Arena& arena) {
  if (IsAscii(text) || IsUtf8(text)) return text;
  std::string clean;
  while (!text.empty()) AppendCharacter(clean, NextCharacter(text));
  return arena.Copy(clean);
}

}  // namespace game
