#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace game::MUtils {

// Cuts the decimals without rounding: of 1.2389 a `length` of 3, which counts the point, leaves "1.23".
std::string CutDecimals(double num, int32_t length);
// The plain quotient with a percent sign: callers multiply by 100 themselves.
std::string GetPercentString(float up, float under);
std::string GetPercentString(float ten_thousandths);
std::string FormatBytes(int64_t bytesCount);

int32_t RoundPositive(double number);  // a negative number just loses its decimals
bool IsFlotEquals(float a, float b);
int32_t GetRandomInt(int32_t min, int32_t max);  // max is not included; never for a fight

// A part that is no number is logged and left out.
std::vector<int32_t> GetIntArrayInString(std::string_view str, char separator);
// Splits at any of the characters; a part that is no number counts as 0.
std::vector<int32_t> SplitToIntList(std::string_view strTemp, std::string_view separator);
int32_t PraseInt(std::string_view str, int32_t defValue = 0);

}  // namespace game::MUtils
