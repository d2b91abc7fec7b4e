/*
 * Turns numbers, vectors, lists and bytes into text, and appends pieces of JSON and of database
 * statements to a string that the caller owns. Integers pass through ZeroFilled, floats through
 * floatToString, and lists through Listed, which takes a writer for the single element. The JSON
 * functions build on AddJsonLine and must be called in the order of the nesting, since nothing
 * here remembers which brackets are open. The statement functions reuse the text forms above them
 * and leave a trailing comma or operator for the caller to deal with.
 */
#include "core/strings/writing.h"

#include "engine/base/log.h"
#include "engine/format.h"

namespace game::StringUtility {
namespace {

// The length counts the whole text with its sign, so -5 at length 4 becomes "-005". A longer text
// is never cut.
std::string ZeroFilled(std::string text, int32_t length) {
  // The signed size matters: against an unsigned one, a negative length would turn into a huge
  // number. Zeros go behind a minus sign, not before it.
  if (length > std::ssize(text)) text.insert(text.starts_with('-') ? 1 : 0, length - text.size(), '0');
  return text;
}

// An empty list gives an empty text, and no separator follows the last element.
template <class T, class Write>
std::string Listed(std::span<const T> values, Text seperate, Write write) {
  std::string text;
  // The first element is known by its address, not its value, so {7, 7} still gives "7,7".
  for (const T& value : values) text.append(&value == values.data() ? "" : seperate).append(write(value));
  return text;
}

// The tabs are written even when no line break follows.
void AddJsonLine(std::string& str, Text line, size_t tabs, bool returnLine) {
  str.append(tabs, '\t').append(line).append(returnLine ? "\r\n" : "");
}

// A name takes a line of its own before the bracket, both with the same tabs. Without a name, as
// for an element of an array, only the bracket is written.
void StartJson(std::string& str, Text name, Text bracket, size_t tabs, bool returnLine) {
  if (!name.empty()) AddJsonLine(str, Join('"', name, "\":"), tabs, returnLine);
  AddJsonLine(str, bracket, tabs, returnLine);
}

// The text a"b becomes "a""b", and an empty text becomes a pair of quotes.
std::string QuotedValue(Text str) { return Join('"', replaceAll(str, "\"", "\"\""), '"'); }

}  // namespace

std::string longToString(int64_t value, int32_t limitLen) { return ZeroFilled(Join(value), limitLen); }
// Kept apart from longToString because values above the signed 64-bit maximum would come out
// negative there.
std::string ulongToString(uint64_t value, int32_t limitLen) { return ZeroFilled(Join(value), limitLen); }

// The precision is put into a format such as "{0:F4}". With it 1.5 is first "1.5000" and then
// "1.5", while 2 goes from "2.0000" over "2." to "2".
std::string floatToString(float value, int32_t precision, bool removeTailZero) {
  std::string text = Format(Join("{0:F", precision, "}"), value);
  // Without a decimal point the zeros belong to the integer: at precision 0, "10" would shrink to
  // "1".
  if (!removeTailZero || text.find('.') == text.npos) return text;
  text.erase(text.find_last_not_of('0') + 1);
  return removeEndString(text, ".");
}

// `fullUpper` wins when both flags are set.
std::string boolToString(bool value, bool firstUpper, bool fullUpper) {
  if (fullUpper) return value ? "TRUE" : "FALSE";
  if (firstUpper) return value ? "True" : "False";
  return value ? "true" : "false";
}

// The length holds for each number, not for the pair.
std::string vector2IntToString(std::array<int32_t, 2> value, int32_t limitLength) {
  return Join(intToString(value[0], limitLength), ",", intToString(value[1], limitLength));
}

std::string vector2ToString(Vec2 value, int32_t precision) {
  return Join(floatToString(value.x, precision), ",", floatToString(value.y, precision));
}

std::string vector3ToString(Vec3 value, int32_t precision) {
  return Join(vector2ToString(value.Xy(), precision), ",", floatToString(value.z, precision));
}

std::string fileSizeString(int64_t size) {
  // Largest first, because the loop takes the first unit that the size reaches; the other way
  // round, gigabytes would be shown as KB.
  constexpr std::pair<int32_t, Text> kUnits[] = {{1 << 30, "GB"}, {1 << 20, "MB"}, {1 << 10, "KB"}};
  for (const auto& [bytes, unit] : kUnits) {
    // 1536 gives "1.5KB" and 1024 gives "1KB". The unit is chosen before rounding, so 1048575 is
    // written as "1024KB", not "1MB".
    if (size >= bytes)
      return Join(floatToString(static_cast<float>(size) / static_cast<float>(bytes), 1), unit);
  }
  return Join(size, "B");
}

// Without a zero byte, find returns npos, the largest size_t, and the minimum is then the full
// size.
int32_t getLength(Text str) { return static_cast<int32_t>(std::min(str.find('\0'), str.size())); }

std::string floatArrayToString(std::span<const float> values, Text seperate) {
  return Listed(values, seperate, [](float value) { return floatToString(value, 2); });
}

std::string intArrayToString(std::span<const int32_t> values, Text seperate) {
  return Listed(values, seperate, [](int32_t value) { return Join(value); });
}

std::string stringArrayToString(std::span<const std::string> values, Text seperate) {
  return Listed(values, seperate, std::identity());
}

std::string byteToHEXString(uint8_t value, bool upperOrLower) {
  const Text digits = upperOrLower ? "0123456789ABCDEF" : "0123456789abcdef";
  // The high four bits come first: 175 is 10 * 16 + 15 and gives "AF".
  return {digits[value >> 4], digits[value & 15]};
}

std::string bytesToHEXString(std::span<const uint8_t> byteList, bool addSpace, bool upperOrLower,
                             int32_t count) {
  // A count of 0 or less, or one beyond the list, means all bytes.
  if (count > 0 && count < std::ssize(byteList)) byteList = byteList.first(count);
  return Listed(byteList, addSpace ? " " : "",
                [=](uint8_t byte) { return byteToHEXString(byte, upperOrLower); });
}

void jsonStartArray(std::string& str, Text name, size_t preTableCount, bool returnLine) {
  StartJson(str, name, "[", preTableCount, returnLine);
}

void jsonStartStruct(std::string& str, Text name, size_t preTableCount, bool returnLine) {
  StartJson(str, name, "{", preTableCount, returnLine);
}

void jsonEndArray(std::string& str, size_t preTableCount, bool returnLine) {
  // JSON allows no comma before a closing bracket, but the last entry has left one. The bracket
  // then gets its own comma for the level around it, so one also remains after the outermost end.
  removeLastComma(str);
  AddJsonLine(str, "],", preTableCount, returnLine);
}

void jsonEndStruct(std::string& str, size_t preTableCount, bool returnLine) {
  removeLastComma(str);
  AddJsonLine(str, "},", preTableCount, returnLine);
}

// The value is always put in quotes. Without a name it becomes a plain element of an array.
void jsonAddPair(std::string& str, Text name, Text value, size_t preTableCount, bool returnLine) {
  AddJsonLine(str, Join(name.empty() ? "" : Join('"', name, "\": "), '"', value, "\","), preTableCount,
              returnLine);
}

// The value goes in as it is, so it can be a number or a finished object. The name is written even
// when empty.
void jsonAddObject(std::string& str, Text name, Text value, size_t preTableCount, bool returnLine) {
  AddJsonLine(str, Join('"', name, "\": ", value, ","), preTableCount, returnLine);
}

void appendValueString(std::string& queryStr, Text str) { queryStr += QuotedValue(str) + ","; }
// Vectors are not quoted: (1, 2) appends "1,2," and so fills two places of the statement, and a
// Vec3 fills three.
void appendValueVector2(std::string& queryStr, Vec2 value) { queryStr += vector2ToString(value) + ","; }
void appendValueVector3(std::string& queryStr, Vec3 value) { queryStr += vector3ToString(value) + ","; }
void appendValueInt(std::string& queryStr, int32_t value) { queryStr += Join(value, ","); }
void appendValueUInt(std::string& queryStr, uint32_t value) { queryStr += Join(value, ","); }
void appendValueFloat(std::string& queryStr, float value) { queryStr += floatToString(value) + ","; }

// Quoted as a single text value; otherwise the commas between the numbers would split it into
// several.
void appendValueFloatArray(std::string& queryStr, std::span<const float> floatArray) {
  appendValueString(queryStr, floatArrayToString(floatArray));
}

void appendValueIntArray(std::string& queryStr, std::span<const int32_t> intArray) {
  appendValueString(queryStr, intArrayToString(intArray));
}

// The column name is written as given, without quotes or doubling; only the value is quoted.
void appendConditionString(std::string& condition, Text col, Text str, Text operate) {
  condition += Join(col, " = ", QuotedValue(str), operate);
}

void appendConditionInt(std::string& condition, Text col, int32_t value, Text operate) {
  condition += Join(col, " = ", value, operate);
}

// An assignment looks like a condition, so a comma as the operator is enough: column a and text b
// give a = "b",
void appendUpdateString(std::string& updateInfo, Text col, Text str) {
  appendConditionString(updateInfo, col, str, ",");
}
void appendUpdateInt(std::string& updateInfo, Text col, int32_t value) {
  appendConditionInt(updateInfo, col, value, ",");
}

void appendUpdateIntArray(std::string& updateInfo, Text col, std::span<const int32_t> intArray) {
  appendUpdateString(updateInfo, col, intArrayToString(intArray));
}

void appendUpdateFloatArray(std::string& updateInfo, Text col, std::span<const float> floatArray) {
  appendUpdateString(updateInfo, col, floatArrayToString(floatArray));
}

}  // namespace game::StringUtility
