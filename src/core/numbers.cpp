/*
 * Turns numbers into texts for display and texts back into numbers. The readers differ in what
 * they do with a part that is no number: one drops it, one puts 0 in its place, and one falls back
 * to the caller's default. Apart from the random generator, no function here keeps state between
 * calls.
 */
#include "core/numbers.h"

#include "core/split.h"
#include "engine/base/number_text.h"
#include "engine/base/random.h"
#include "engine/format.h"
#include "engine/text.h"

namespace game::MUtils {

std::string CutDecimals(double num, int32_t length) {
  const std::string text = NumberText(num);
  const size_t point = text.find('.');
  // A length past the end of the text keeps all of it; a negative one counts as 0, which cuts the
  // point as well.
  return point == text.npos ? text : text.substr(0, point + static_cast<size_t>(std::max(length, 0)));
}

std::string GetPercentString(float up, float under) { return Format("{0:N2}%", up / under); }
std::string GetPercentString(float ten_thousandths) { return Format("{0:N1}%", ten_thousandths / 100); }

std::string FormatBytes(int64_t bytesCount) {
  constexpr double kKilobyte = 1024, kMegabyte = 1024 * 1024;
  const auto bytes = static_cast<double>(bytesCount);
  // Exactly one megabyte still reads "1024.00kb", since only more than that changes the unit.
  return bytes > kMegabyte ? Format("{0:0.00}mb", bytes / kMegabyte)
                           : Format("{0:0.00}kb", bytes / kKilobyte);
}

int32_t RoundPositive(double number) {
  const double whole = std::trunc(number);
  // 2.5 leaves 0.5 and becomes 3, while -2.7 leaves -0.7 and becomes -2.
  return TruncTo<int32_t>(number - whole >= 0.5 ? whole + 1 : whole);
}

// The tolerance is absolute: from 16 on, neighbouring floats lie further apart than this, so only
// equal values pass.
bool IsFlotEquals(float a, float b) { return std::abs(a - b) <= 0.000001f; }

int32_t GetRandomInt(int32_t min, int32_t max) {
  // Seeded at the first call only; later calls continue the same sequence.
  static Random rand(static_cast<uint64_t>(UtcNow().time_since_epoch().count() / 1000 % 60));
  return rand.Int(min, max);
}

std::vector<int32_t> GetIntArrayInString(std::string_view str, char separator) {
  std::vector<int32_t> numbers;
  if (str.empty()) return numbers;
  for (const std::string_view part : Split(str, separator, EmptyPieces::Kept)) {
    if (const auto number = ParseNumber<int32_t>(part)) {
      numbers.push_back(*number);
    } else {
      LogInfo("\"", part, "\" is no number");
    }
  }
  return numbers;
}

std::vector<int32_t> SplitToIntList(std::string_view strTemp, std::string_view separator) {
  std::vector<int32_t> numbers;
  if (strTemp.empty()) return numbers;
  // The 0 keeps the positions of the others: "3;x;5" gives 3, 0, 5 here, but 3, 5 in
  // GetIntArrayInString.
  for (const std::string_view part : SplitAtAny(strTemp, separator))
    numbers.push_back(ParseNumber<int32_t>(part).value_or(0));
  return numbers;
}

int32_t PraseInt(std::string_view str, int32_t defValue) {
  if (TrimBlanks(str).empty()) return defValue;
  const auto number = ParseNumber<int32_t>(str);
  if (!number) LogError("Exception str=", str, " is no number");
  return number.value_or(defValue);
}

}  // namespace game::MUtils
