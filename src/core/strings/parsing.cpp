/*
 * Reads numbers, vectors, lists and hex bytes from texts. Single numbers are filtered to the
 * characters of their type by the keep functions and then parsed by KeptNumber. Lists go through
 * FillWithParts, which cuts the text and converts each part with the function it is given; the
 * vectors go through FirstParts, which splits first. The NonAlloc variants return lists that the
 * function itself owns and fills anew at each call.
 */
#include "core/strings/parsing.h"

#include "engine/base/error.h"
#include "engine/text.h"

namespace game::StringUtility {
namespace {

template <class T>
T KeptNumber(const std::string& kept) {
  // A text without digits is 0 and no error; whatever else ParseNumber refuses throws.
  if (kept.empty() || kept == "-") return 0;
  const auto number = ParseNumber<T>(kept);
  if (!number) throw GameError(Join("\"", kept, "\" is no number of this type"));
  return *number;
}

// Cuts at whichever separator comes first. An empty text has no parts at all, even when empty ones
// are kept. `values` is cleared at the start and filled as it goes, so if `convert` throws, the
// parts before that one remain in it.
template <class T, class Convert>
void FillWithParts(std::vector<T>& values, Text str, bool removeEmpty, std::initializer_list<Text> keyword,
                   Convert convert) {
  values.clear();
  for (bool more = !str.empty(); more;) {
    size_t end = str.size(), skipped = 0;
    for (const Text separator : keyword) {
      const size_t found = separator.empty() ? Text::npos : str.find(separator);
      // Since `end` starts at the size, npos never passes. At the same position the separator
      // listed first wins, so a longer one must stand before another that it begins with.
      if (found < end) end = found, skipped = separator.size();
    }
    if (end > 0 || !removeEmpty) values.push_back(static_cast<T>(convert(str.substr(0, end))));
    str.remove_prefix(end + skipped);
    // A separator was found, so something follows it, if only an empty part: "a," gives "a" and ""
    // when empty ones are kept.
    more = skipped > 0;
  }
}

template <class T, size_t size>
std::array<T, size> FirstParts(Text value, Text seperate, T (*convert)(Text)) {
  const std::vector<std::string> parts = stringToStringArray(value, seperate);
  std::array<T, size> numbers = {};
  // Too few parts leave all numbers at 0, and surplus ones are ignored: as three numbers, "1,2"
  // gives 0, 0, 0 and "1,2,3,4" gives 1, 2, 3.
  if (parts.size() >= size) std::transform(parts.begin(), parts.begin() + size, numbers.begin(), convert);
  return numbers;
}

}  // namespace

// Other characters are dropped wherever they stand, so "a1b2" reads as 12.
int32_t stringToInt(Text str) { return KeptNumber<int32_t>(keepIntCharacters(str)); }
int64_t stringToLong(Text str) { return KeptNumber<int64_t>(keepIntCharacters(str)); }
// The unsigned readers drop a minus as well: "-5" reads as 5.
uint32_t stringToUInt(Text str) { return KeptNumber<uint32_t>(keepUIntCharacters(str)); }
uint64_t stringToULong(Text str) { return KeptNumber<uint64_t>(keepUIntCharacters(str)); }
float stringToFloat(Text str) { return KeptNumber<float>(keepFloatCharacters(str)); }

Vec2 stringToVector2(Text value, Text seperate) {
  const auto [x, y] = FirstParts<float, 2>(value, seperate, stringToFloat);
  return {x, y};
}

Vec3 stringToVector3(Text value, Text seperate) {
  const auto [x, y, z] = FirstParts<float, 3>(value, seperate, stringToFloat);
  return {x, y, z};
}

std::array<float, 4> stringToVector4(Text value, Text seperate) {
  return FirstParts<float, 4>(value, seperate, stringToFloat);
}

std::array<int32_t, 2> stringToVector2Int(Text value, Text seperate) {
  return FirstParts<int32_t, 2>(value, seperate, stringToInt);
}

std::vector<std::string> split(Text str, bool removeEmpty, std::initializer_list<Text> keyword) {
  std::vector<std::string> parts;
  FillWithParts(parts, str, removeEmpty, keyword, std::identity());
  return parts;
}

// Empty parts are dropped, so "1,,3" has two parts and the 3 is the second.
std::vector<std::string> stringToStringArray(Text str, Text seperate) { return split(str, true, {seperate}); }

std::vector<float> stringToFloatArray(Text str, Text seperate) {
  std::vector<float> values;
  stringToFloatArray(str, values, seperate);
  return values;
}

std::vector<int32_t> stringToIntArray(Text str, Text seperate) {
  std::vector<int32_t> values;
  stringToIntArray(str, values, seperate);
  return values;
}

void stringToStringArray(Text str, std::vector<std::string>& values, Text seperate) {
  values = stringToStringArray(str, seperate);
}
void stringToFloatArray(Text str, std::vector<float>& values, Text seperate) {
  FillWithParts(values, str, true, {seperate}, stringToFloat);
}
void stringToIntArray(Text str, std::vector<int32_t>& values, Text seperate) {
  FillWithParts(values, str, true, {seperate}, stringToInt);
}
void stringToUShortArray(Text str, std::vector<uint16_t>& values, Text seperate) {
  FillWithParts(values, str, true, {seperate}, stringToInt);
}
// Each part is read as an int32_t and then cast, which keeps the low 8 bits: 300 becomes 44.
void stringToByteArray(Text str, std::vector<uint8_t>& values, Text seperate) {
  FillWithParts(values, str, true, {seperate}, stringToInt);
}

// Fills a range of fixed size, and only if the count fits exactly; otherwise the old values stay.
// An empty text leaves them too, without a log entry.
void stringToFloatArray(Text str, std::span<float> values, Text seperate) {
  if (str.empty()) return;
  const std::vector<float> read = stringToFloatArray(str, seperate);
  if (read.size() != values.size()) return LogError("count is not equal ", LengthOf(str));
  std::ranges::copy(read, values.begin());
}

void stringToIntArray(Text str, std::span<int32_t> values, Text seperate) {
  if (str.empty()) return;
  const std::vector<int32_t> read = stringToIntArray(str, seperate);
  if (read.size() != values.size()) return LogError("value.Length is not equal ", read.size(), ", str:", str);
  std::ranges::copy(read, values.begin());
}

// The result lives in one shared list, so it holds only until the next call; copy what must last
// longer. `str` may itself point into that list, whose clearing would destroy it, so a copy is
// read that lasts until the parts are filled.
const std::vector<std::string>& splitNonAlloc(Text str, bool removeEmpty,
                                              std::initializer_list<Text> keyword) {
  static std::vector<std::string> mTempStringList;
  FillWithParts(mTempStringList, std::string(str), removeEmpty, keyword, std::identity());  // may be a part
  return mTempStringList;
}

// Like splitNonAlloc, but the list holds no text, so `str` needs no copy.
const std::vector<float>& stringToFloatArrayNonAlloc(Text str, Text seperate) {
  static std::vector<float> mTempFloatList;
  stringToFloatArray(str, mTempFloatList, seperate);
  return mTempFloatList;
}

const std::vector<int32_t>& stringToIntArrayNonAlloc(Text str, Text seperate) {
  static std::vector<int32_t> mTempIntList;
  stringToIntArray(str, mTempIntList, seperate);
  return mTempIntList;
}

uint8_t hexStringToByte(Text str, size_t start) {
  const auto digit = [&](size_t position) {
    int value = 0;
    // std::from_chars leaves `value` alone when it finds no hex digit, so such a character counts
    // as 0, as does a position past the end.
    if (position < str.size()) std::from_chars(&str[position], &str[position] + 1, value, 16);
    return value;
  };
  // The first digit is the high half: "1F" gives 1 * 16 + 15 = 31.
  return static_cast<uint8_t>(digit(start) << 4 | digit(start + 1));
}

std::vector<uint8_t> hexStringToBytes(Text str) {
  const std::string digits = keepUIntCharacters(str, "ABCDEFabcdef");
  std::vector<uint8_t> bytes;
  // Counted after the filter: "1F-A0" gives 31 and 160, but "0x1F" keeps the three digits "01F"
  // and gives no bytes.
  if (digits.size() % 2) return bytes;
  for (size_t i = 0; i < digits.size(); i += 2) bytes.push_back(hexStringToByte(digits, i));
  return bytes;
}

}  // namespace game::StringUtility
