/*
 * Checks that large amounts are shortened by cutting, never rounding up, so 18690 reads 18.6K;
 * negative ones are written in full.
 */
#include "core/short_number.h"

#include <gmock/gmock.h>

namespace game {
namespace {

TEST(ShortNumber, NeverPromisesMoreThanThereIs) {
  const std::pair<int64_t, const char*> cases[] = {
      {0, "0"},           {9999, "9,999"}, {10000, "10K"},       {18690, "18.6K"},
      {999999, "999.9K"}, {1000000, "1M"}, {2149999999, "2.1B"}, {-12000, "-12,000"}};
  for (const auto& [number, text] : cases) EXPECT_EQ(ShortNumber(number), text);
}

}  // namespace
}  // namespace game
