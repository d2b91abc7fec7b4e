/*
 * Checks how numbers are written for display and read from lists. Reading never fails: what is
 * unreadable is skipped, becomes zero or gives way to a default, depending on the function.
 */
#include "core/numbers.h"

#include <gmock/gmock.h>

#include "support/log.h"

namespace game {
namespace {

using namespace MUtils;

TEST(Numbers, AreWrittenCutOrRounded) {
  const std::pair<std::string, std::string> cases[] = {
      {CutDecimals(1.2389, 3), "1.23"},      {CutDecimals(12, 3), "12"},
      {GetPercentString(1, 8), "0.13%"},     {GetPercentString(1250), "12.5%"},
      {FormatBytes(1'048'576), "1024.00kb"}, {FormatBytes(3'000'000'000), "2861.02mb"}};
  for (const auto& [text, expected] : cases) EXPECT_EQ(text, expected);
  EXPECT_EQ(RoundPositive(2.5), 3);
  // Adding a half and cutting gives -2.4 and then -2, so negative numbers are not rounded to the
  // nearest.
  EXPECT_EQ(RoundPositive(-2.9), -2);
}

TEST(Numbers, UnreadablePartsAreSkippedOrZero) {
  LoggedLines log;
  EXPECT_THAT(GetIntArrayInString("1,,x,3", ','), testing::ElementsAre(1, 3));
  // Here gaps and unreadable parts keep their place as zeros, unlike in the call above.
  EXPECT_THAT(SplitToIntList("1,;x,3", ",;"), testing::ElementsAre(1, 0, 0, 3));
  EXPECT_THAT(SplitToIntList("", ","), testing::IsEmpty());
  log.Take();
  // A blank text gives the default silently, while a number too large for the type also logs a
  // line.
  EXPECT_EQ(PraseInt("  ", 7), 7);
  EXPECT_THAT(log.Take(), testing::IsEmpty());
  EXPECT_EQ(PraseInt("99999999999", 7), 7);
  EXPECT_THAT(log.Take(), testing::SizeIs(1));
}

}  // namespace
}  // namespace game
