#include "tables/text.h"

#include <charconv>
#include <cstring>
#include <string>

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

// The length of the UTF-8 character at the front, 0 if there is none.
size_t CharacterSize(std::string_view text) {
  const auto byte = [&](size_t i) { return i < text.size() ? static_cast<uint8_t>(text[i]) : 0; };
  const auto follows = [&](size_t i) { return (byte(i) & 0xC0) == 0x80; };
  const uint8_t first = byte(0), second = byte(1);
  if (first < 0x80) return 1;
  if (first >= 0xC2 && first < 0xE0) return follows(1) ? 2 : 0;
  if (first >= 0xE0 && first < 0xF0) {
    const bool overlong = first == 0xE0 && second < 0xA0, surrogate = first == 0xED && second >= 0xA0;
    return follows(1) && follows(2) && !overlong && !surrogate ? 3 : 0;
  }
  if (first >= 0xF0 && first < 0xF5) {
    const bool outside = (first == 0xF0 && second < 0x90) || (first == 0xF4 && second >= 0x90);
    return follows(1) && follows(2) && follows(3) && !outside ? 4 : 0;
  }
  return 0;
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

std::vector<std::string_view> Split(std::string_view text, char separator, EmptyPieces empty) {
  std::vector<std::string_view> pieces;
  for (size_t start = 0; start <= text.size();) {
    const size_t end = std::min(text.find(separator, start), text.size());
    if (end > start || empty == EmptyPieces::Kept) pieces.push_back(text.substr(start, end - start));
    start = end + 1;
  }
  return pieces;
}

std::string_view CleanUtf8(std::string_view text, Arena& arena) {
  if (IsAscii(text)) return text;
  std::string clean;
  size_t good = 0;  // what of the text is copied or fine so far
  for (size_t i = 0; i < text.size();) {
    const size_t size = CharacterSize(text.substr(i));
    if (size == 0) {
      clean.append(text.substr(good, i - good)).append("\uFFFD");
      good = i + 1;
    }
    i += size ? size : 1;
  }
  if (good == 0) return text;
  return arena.Copy(clean.append(text.substr(good)));
}

}  // namespace game
