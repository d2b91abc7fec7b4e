#pragma once

#include <array>

#include "core/strings/editing.h"
#include "engine/base/math.h"

// Lenient reading: what cannot belong to the number is dropped, so "1.5" is the integer 15, and nothing is 0.
// What is then still no number of the type throws GameError. ParseNumber is the strict way.
namespace game::StringUtility {

int32_t stringToInt(Text str);
int64_t stringToLong(Text str);
uint32_t stringToUInt(Text str);
uint64_t stringToULong(Text str);
float stringToFloat(Text str);
inline bool stringToBool(Text str) { return str == "true" || str == "True" || str == "TRUE"; }

// Too few parts give the zero vector.
Vec2 stringToVector2(Text value, Text seperate = ",");
Vec3 stringToVector3(Text value, Text seperate = ",");
std::array<float, 4> stringToVector4(Text value, Text seperate = ",");
std::array<int32_t, 2> stringToVector2Int(Text value, Text seperate = ",");

// At any of the separators. The lists below leave empty parts out.
std::vector<std::string> split(Text str, bool removeEmpty, std::initializer_list<Text> keyword);
std::vector<std::string> stringToStringArray(Text str, Text seperate = ",");
std::vector<float> stringToFloatArray(Text str, Text seperate = ",");
std::vector<int32_t> stringToIntArray(Text str, Text seperate = ",");

// These replace the contents of the list.
void stringToStringArray(Text str, std::vector<std::string>& values, Text seperate = ",");
void stringToFloatArray(Text str, std::vector<float>& values, Text seperate = ",");
void stringToIntArray(Text str, std::vector<int32_t>& values, Text seperate = ",");
void stringToUShortArray(Text str, std::vector<uint16_t>& values, Text seperate = ",");
void stringToByteArray(Text str, std::vector<uint8_t>& values, Text seperate = ",");

// These fill an array of a fixed length. Another number of parts is logged and changes nothing.
void stringToFloatArray(Text str, std::span<float> values, Text seperate = ",");
void stringToIntArray(Text str, std::span<int32_t> values, Text seperate = ",");

// Each returns one shared list, which its next call refills. For the main thread.
const std::vector<std::string>& splitNonAlloc(Text str, bool removeEmpty,
                                              std::initializer_list<Text> keyword);
const std::vector<float>& stringToFloatArrayNonAlloc(Text str, Text seperate = ",");
const std::vector<int32_t>& stringToIntArrayNonAlloc(Text str, Text seperate = ",");

uint8_t hexStringToByte(Text str, size_t start = 0);  // what is no digit counts as 0
std::vector<uint8_t> hexStringToBytes(Text str);      // empty for an odd number of digits

}  // namespace game::StringUtility
