#pragma once

#include <array>

#include "core/strings/editing.h"
#include "engine/base/math.h"

namespace game::StringUtility {

// Zeros fill the text up to `limitLen`.
std::string longToString(int64_t value, int32_t limitLen = 0);
std::string ulongToString(uint64_t value, int32_t limitLen = 0);
inline std::string intToString(int32_t value, int32_t limitLen = 0) { return longToString(value, limitLen); }
inline std::string uintToString(uint32_t value, int32_t limitLen = 0) {
  return longToString(value, limitLen);
}
std::string floatToString(float value, int32_t precision = 4, bool removeTailZero = true);
std::string boolToString(bool value, bool firstUpper = false, bool fullUpper = false);
std::string vector2IntToString(std::array<int32_t, 2> value, int32_t limitLength = 0);
std::string vector2ToString(Vec2 value, int32_t precision = 4);
std::string vector3ToString(Vec3 value, int32_t precision = 4);
std::string fileSizeString(int64_t size);
int32_t getLength(Text str);  // bytes before the first zero

std::string floatArrayToString(std::span<const float> values, Text seperate = ",");  // two decimals
std::string intArrayToString(std::span<const int32_t> values, Text seperate = ",");
std::string stringArrayToString(std::span<const std::string> values, Text seperate = ",");

std::string byteToHEXString(uint8_t value, bool upperOrLower = true);
std::string bytesToHEXString(std::span<const uint8_t> byteList, bool addSpace = true,
                             bool upperOrLower = true, int32_t count = 0);

// JSON by hand, unescaped. Every entry ends in a comma, and an end removes the last comma before it. So many
// tabs as `preTableCount` says stand in front, and with `returnLine` a line break follows.
void jsonStartArray(std::string& str, Text name = "", size_t preTableCount = 0, bool returnLine = false);
void jsonStartStruct(std::string& str, Text name = "", size_t preTableCount = 0, bool returnLine = false);
void jsonEndArray(std::string& str, size_t preTableCount = 0, bool returnLine = false);
void jsonEndStruct(std::string& str, size_t preTableCount = 0, bool returnLine = false);
void jsonAddPair(std::string& str, Text name, Text value, size_t preTableCount = 0, bool returnLine = false);
void jsonAddObject(std::string& str, Text name, Text value, size_t preTableCount = 0,
                   bool returnLine = false);

// Pieces of a database statement. A quote within a text value is doubled, so that it cannot end the value.
// `operate` follows a condition, such as " and ".
void appendValueString(std::string& queryStr, Text str);
void appendValueVector2(std::string& queryStr, Vec2 value);
void appendValueVector3(std::string& queryStr, Vec3 value);
void appendValueInt(std::string& queryStr, int32_t value);
void appendValueUInt(std::string& queryStr, uint32_t value);
void appendValueFloat(std::string& queryStr, float value);
void appendValueFloatArray(std::string& queryStr, std::span<const float> floatArray);
void appendValueIntArray(std::string& queryStr, std::span<const int32_t> intArray);
void appendConditionString(std::string& condition, Text col, Text str, Text operate);
void appendConditionInt(std::string& condition, Text col, int32_t value, Text operate);
void appendUpdateString(std::string& updateInfo, Text col, Text str);
void appendUpdateInt(std::string& updateInfo, Text col, int32_t value);
void appendUpdateIntArray(std::string& updateInfo, Text col, std::span<const int32_t> intArray);
void appendUpdateFloatArray(std::string& updateInfo, Text col, std::span<const float> floatArray);

}  // namespace game::StringUtility
