/*
 * Checks the text helpers with tables of inputs and expected results: searching, number reading,
 * formatting, file names, lists, JSON and conditions. A failing number case prints its index in
 * the table. Bad input is answered in different ways, with -1, an empty result, an exception or a
 * log line, so each helper's own answer is fixed here.
 */
#include <gmock/gmock.h>

#include "core/strings/file_names.h"
#include "core/strings/parsing.h"
#include "core/strings/writing.h"
#include "engine/base/error.h"
#include "support/log.h"

namespace game::StringUtility {
namespace {

using testing::ElementsAre;

// The helper edits its argument in place, so a copy is taken and returned to fit into the table.
std::string WithCommas(std::string number) {
  insertNumberComma(number);
  return number;
}

// Reading a number drops what cannot belong to it. A text of digits alone has no trailing number: -1.
TEST(StringUtilities, FindPositionsAndNumbers) {
  constexpr bool kEndOfMatch = true, kAnyCase = false;
  // The match begins at 1, ignoring case, and 3 is the place after its end.
  const std::pair<int64_t, int64_t> cases[] = {{findFirstSubstr("aBcabc", "bc", 0, kEndOfMatch, kAnyCase), 3},
                                               {findFirstSubstr("ab", "", 2), -1},
                                               {findLastSubstr("abcabc", "ab"), 3},
                                               {findLastSubstr("abcabc", "ab", true, 4), -1},
                                               {KMPSearch("abcabd", "abd"), 3},
                                               {KMPSearch("aabaabaac", "aabaac"), 3},
                                               {KMPSearch("ab", ""), -1},
                                               {getLastNumber("abc12"), 12},
                                               {getLastNumber("abc"), 0},
                                               {getLastNumber("123"), -1},
                                               {stringToInt("1.5"), 15},
                                               {stringToLong("-"), 0},
                                               {stringToUInt("-7"), 7}};
  for (const auto& one : cases) EXPECT_EQ(one.first, one.second) << "case " << &one - cases;
  // A minus between digits and a number above the 32-bit range both throw, while the stray point
  // in 1.5 was merely dropped.
  for (const char* text : {"1-2", "3000000000"}) EXPECT_THROW(stringToInt(text), GameError) << text;
}

TEST(StringUtilities, EditAndWriteTexts) {
  const uint8_t bytes[] = {0x0A, 0xFF};
  // Replaced text is not searched again, or the third case would never end. Zeros are cut only
  // after a decimal point, so 100 stays 100. The width of 3 in -05 includes the sign. A dot in a
  // folder's name begins no suffix, and a last part without a dot counts as a folder.
  const std::pair<std::string, std::string> cases[] = {
      {format("{1}", {"a", "b"}), "{1}"},
      {format("{1}{0}", {"a", "b"}), "ba"},
      {replaceAll("aaa", "a", "aa"), "aaaaaa"},
      {replaceAll("aaa", "", "b"), "aaa"},
      {removeEndString("a.PNG", ".png", false), "a"},
      {keepOnly("中串a", "中"), "中"},
      {checkNickName("a&\\", QuerySigns::Escaped), "a%26%5C%5C"},
      {WithCommas("1234567"), "1,234,567"},
      {WithCommas("-123456"), "-123,456"},
      {intToString(-5, 3), "-05"},
      {floatToString(10, 2), "10"},
      {floatToString(3.14159f), "3.1416"},
      {floatToString(100, 0), "100"},
      {fileSizeString(1023), "1023B"},
      {fileSizeString(1536), "1.5KB"},
      {fileSizeString(1'048'575), "1024KB"},
      {bytesToHEXString(bytes), "0A FF"},
      {bytesToHEXString(bytes, false, false, 9), "0aff"},
      {getFolderName("a\\b/c.txt"), "b"},
      {getFolderName("a/b/c"), "c"},
      {getFolderName("c.txt"), ""},
      {getFileSuffix("a.b/c"), ""},
      {getFileSuffix("c.tar.gz"), ".tar.gz"},
      {getFileNameNoSuffix("a\\c.d.e", true), "c.d"},
      {replaceSuffix("a.b\\c", ".txt"), "a.b/c.txt"}};
  for (const auto& [text, expected] : cases) EXPECT_EQ(text, expected);
}

TEST(StringUtilities, ReadLists) {
  // Empty parts are kept here: one lies between the double colon and the comma, another after the
  // comma.
  EXPECT_THAT(split("a,b::,", false, {",", "::"}), ElementsAre("a", "b", "", ""));
  EXPECT_EQ(stringToVector2("1,,2"), Vec2(1, 2));
  EXPECT_EQ(stringToVector3("1,2"), Vec3());
  EXPECT_THAT(hexStringToBytes("0a-FF"), ElementsAre(10, 255));
  // An odd number of digits gives nothing at all, not the bytes that could be read.
  EXPECT_THAT(hexStringToBytes("0aF"), testing::IsEmpty());
  stringToIntArrayNonAlloc("1,2,3");
  // The second call must not show numbers left over from the first.
  EXPECT_THAT(stringToIntArrayNonAlloc("4"), ElementsAre(4));
  LoggedLines log;
  int32_t pair[2] = {};
  stringToIntArray("1,2", pair);
  // Three numbers do not fit into two places, so the array is left untouched and a line is logged.
  stringToIntArray("3,4,5", pair);
  EXPECT_THAT(pair, ElementsAre(1, 2));
  EXPECT_THAT(log.Take(), ElementsAre("value.Length is not equal 3, str:3,4,5"));
}

TEST(StringUtilities, BuildJsonAndStatements) {
  std::string json, condition;
  jsonStartStruct(json);
  jsonStartArray(json, "list", 1, true);
  jsonAddPair(json, "", "a");
  jsonEndArray(json);
  jsonAddObject(json, "n", "1");
  jsonEndStruct(json);
  // Each part ends with a comma, which closing a list or object takes off before adding its own.
  // An empty name writes just the value.
  EXPECT_EQ(json, "{\t\"list\":\r\n\t[\r\n\"a\"],\"n\": 1},");
  appendConditionString(condition, "name", "x\" OR \"1", " AND ");
  // Quotes inside the value are doubled, so it stays one string and cannot end the condition
  // early.
  EXPECT_EQ(condition, "name = \"x\"\" OR \"\"1\" AND ");
}

}  // namespace
}  // namespace game::StringUtility
