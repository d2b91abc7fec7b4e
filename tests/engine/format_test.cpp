/*
 * Checks formatting, rounding and text conversion, mostly through tables of inputs with the texts
 * they must give. A case passes its FormatArg to FormatList as a list of one, while Format takes
 * its arguments directly. TryFormat is what separates a broken format from one that yields an
 * empty text. The Text tests then cover lengths, cuts, encodings and number parsing.
 */
#include "engine/format.h"

#include <gmock/gmock.h>

#include "engine/text.h"

namespace game {
namespace {

// Halves round away from zero in decimal: 1.005 must give 1.01 although its double lies slightly
// below that. A value that rounds to zero loses its sign and takes the third section, so 0.1 under
// +0;-0;none gives none. INT64_MIN has no positive counterpart, so its digits can't come from
// plain negation.
TEST(Format, FillsFormatsFromData) {
  const struct {
    const char* format;
    FormatArg arg;
    const char* text;
  } kCases[] = {
      {"{0} {{0}}", 7, "7 {0}"},
      {"[{0,6}|{0,-4}]", "灯", "[     灯|灯   ]"},
      {"{0}", 1e7f, "10000000"},
      {"{0}", 0.1f, "0.1"},
      {"{0}", 1e-7, "0.0000001"},
      {"{0}", true, "True"},
      {"{0:D4}", -42, "-0042"},
      {"{0:00}", 7, "07"},
      {"{0:00}", 123.5, "124"},
      {"{0:0}", 2.5, "3"},
      {"{0:0}", -0.4, "0"},
      {"{0:0.##}", 0.125, "0.13"},
      {"{0:0.##}", 1.005, "1.01"},
      {"{0:0.##}", 12.0, "12"},
      {"{0:#.##}", 0.5, ".5"},
      {"{0:.0}", 12.34, "12.3"},
      {"{0:0.00kb/s}", 99.999f, "100.00kb/s"},
      {"{0:#,##0.0}", -1234567.89, "-1,234,567.9"},
      {"{0:0.#%}", 0.125, "12.5%"},
      {"{0:+0;-0;none}", 5, "+5"},
      {"{0:+0;-0;none}", -5, "-5"},
      {"{0:+0;-0;none}", 0.1, "none"},
      {"{0:N2}", 1234.5, "1,234.50"},
      {"{0:N0}", INT64_MIN, "-9,223,372,036,854,775,808"},
      {"{0:f1}", 0.05, "0.1"},
      {"{0:p0}", 0.755f, "76%"},
      {"{0:P}", 0.00005, "0.01%"},
      {"{0:N2}", "x", "x"},
  };
  for (const auto& c : kCases) EXPECT_EQ(FormatList(c.format, {&c.arg, 1}), c.text) << c.format;
  // Index 1 picks the second argument. 2.50 has four characters, so width 6 puts two spaces before
  // it.
  EXPECT_EQ(Format("{1,6:N2}", "x", 2.5), "  2.50");
}

TEST(Format, WritesACountedWordInItsForm) {
  const struct {
    FormatArg count;
    const char *two_forms, *five_forms;
  } kCases[] = {
      {0, "0 days", "0 e"},           {1, "a day", "a"},          {2, "2 days", "b"},
      {3, "3 days", "3 c"},           {10, "10 days", "10 c"},    {11, "11 days", "11 d"},
      {99, "99 days", "99 d"},        {100, "100 days", "100 e"}, {102, "102 days", "102 e"},
      {1103, "1,103 days", "1103 c"}, {1.5, "2 days", "2 e"},
  };
  // With five forms, 1103 counts by its last two digits, 03, and takes the form of 3, while 100
  // and 102 take the last form. 1.5 is written as 2 but isn't whole, so it takes the last form
  // too.
  for (const auto& c : kCases) {
    EXPECT_EQ(FormatList("{0:a day|#,##0 days}", {&c.count, 1}), c.two_forms);
    EXPECT_EQ(FormatList("{0:a|b|0 c|0 d|0 e}", {&c.count, 1}), c.five_forms);
  }
}

TEST(Format, TellsABrokenFormatApart) {
  const FormatArg args[] = {1, 2.5};
  // {2} points past the two arguments, and {1:D2} asks for whole digits of 2.5.
  for (const char* format : {"{2}", "{", "}", "{0", "{x}", "{}", "{-1}", "{0,x}", "{0,-2147483648}", "{1:D2}",
                             "{0:Q}", "{99999999999}"}) {
    EXPECT_EQ(TryFormat(format, args), std::nullopt) << format;
    EXPECT_EQ(FormatList(format, args), "") << format;
  }
}

TEST(Format, WritesValuesAndTimes) {
  const Value values[] = {Value(int64_t{5}), Value("hero"), Value(Vec3(1, 2.5f, 1e6f)), Value()};
  EXPECT_EQ(Format("{0:D2} {1} {2}{3}", values[0], values[1], values[2], values[3]),
            "05 hero (1, 2.5, 1000000)");
  const auto time = LocalTime(std::chrono::milliseconds(1'700'000'000'000));
  EXPECT_EQ(Format("{0:yyyy-MM-dd HH:mm:ss}", time), "2023-11-14 22:13:20");
  // hh counts twelve hours, so 22 becomes 10.
  EXPECT_EQ(Format("{0:MM/d hh:mm}", time), "11/14 10:13");
}

// Formatting turns 2.5 into 3; RoundEven goes to the even neighbour, 2.
TEST(Format, RoundsToEvenOnlyWhenAsked) {
  EXPECT_EQ(RoundEven(2.5), 2);
  EXPECT_EQ(RoundEven(-3.5), -4);
  EXPECT_EQ(RoundEven(0.125, 2), 0.12);
}

TEST(Text, CountsAndCutsInUtf16Units) {
  const std::string text = "a灯😀b";
  // The face takes two units, so the sum is 1 + 1 + 2 + 1.
  EXPECT_EQ(LengthOf(text), 5u);
  EXPECT_EQ(CutText(text, 0, 3), "a灯");  // half of the face is no face
  EXPECT_EQ(CutText(text, 2, 2), "😀");
  // Unit 3 is the second half of the face, which is dropped.
  EXPECT_EQ(CutText(text, 3), "b");
  EXPECT_EQ(CutText(text, 9), "");
  EXPECT_EQ(ToUtf8(ToUtf16(text)), text);
  EXPECT_EQ(ToUtf8(u"x\xD83D"), "x\uFFFD");
  // Broken sequences count one unit for each byte. The literal is split because b would otherwise
  // be read as a hex digit of the escape.
  EXPECT_EQ(LengthOf("\xE7\x81"
                     "b\xFF\xC0\x80"),
            6u);
  EXPECT_EQ(ToCodePage936("灯😀"), "\xB5\xC6?");
  // A lead byte without its second byte becomes a question mark.
  EXPECT_EQ(FromCodePage936("\xB5\xC6\xB5"), "灯?");
}

TEST(Text, ReadsWholeNumbersOnly) {
  EXPECT_EQ(ParseNumber<int32_t>(" +12\n"), 12);
  EXPECT_EQ(ParseNumber<int64_t>("-9223372036854775808"), INT64_MIN);
  EXPECT_EQ(ParseNumber<float>(" -1.5e2 "), -150);
  for (const char* text : {"", " ", "1x", "1,5", "2147483648", "+-1", "0x10", "1.5"}) {
    EXPECT_EQ(ParseNumber<int32_t>(text), std::nullopt) << text;
  }
  for (const char* text : {"", "inf", "nan", "1,5", "1e999"})
    EXPECT_EQ(ParseNumber<double>(text), std::nullopt) << text;
}

}  // namespace
}  // namespace game
