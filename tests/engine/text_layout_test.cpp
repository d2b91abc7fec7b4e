/*
 * Checks how text is broken into lines, fitted to a box, aligned, ordered by reading direction and
 * turned into quads. A test fills in the fixture's style, calls Set and then asks the layout for
 * lines, boxes, cursors or quads, which describe the latest Set. The made-up font has round
 * widths, so those results can be worked out by hand. Reading direction, clocks, emoji and rare
 * letters need the shapes of real fonts, which are read by name. Characters are counted in UTF-16
 * units, and y falls below 0 from the top line down.
 */
#include "engine/draw/text_layout.h"

#include <gmock/gmock.h>

#include "engine/draw/font_face.h"
#include "engine/draw/text_direction.h"
#include "engine/text.h"
#include "support/log.h"
#include "support/stage.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Every character is 10 wide, every line 20 high; "(hi)" is one picture 15 wide.
class TextLayoutTest : public testing::Test {
 protected:
  TextLayoutTest() {
    style.font = &font;
    style.size = 20;
  }
  // Start and end of a line are positions in the whole text. Blanks at a break belong to neither
  // line, so they don't show up here.
  std::vector<std::string> LinesOf(const std::string& text) {
    layout.Set(text, style);
    std::vector<std::string> lines;
    for (const auto& line : layout.Lines()) {
      lines.emplace_back(
          CutText(text, static_cast<size_t>(line.start), static_cast<size_t>(line.end - line.start)));
    }
    return lines;
  }

  // The entry without letters serves characters that have no symbol of their own, such as "a".
  Font font{&Texture::White(),
            {{U"", {}, {}, 10}, {U"(", {}, {}, 10}, {U"(hi)", {}, {}, 15}, {U" ", {}, {}, 10}},
            20,
            20};
  TextStyle style;
  TextLayout layout;
};

TEST_F(TextLayoutTest, AnAbsurdSizeStillShrinksIntoItsBox) {
  style.overflow = TextOverflow::Shrink;
  style.box = {40, 20};
  style.size = 1e9f;
  layout.Set("abcd", style);
  // At size 20 the four letters are 40 wide and 20 high, which fills the box exactly.
  EXPECT_EQ(layout.FontSize(), 20);
}

TEST_F(TextLayoutTest, MarkupCountsButTakesNoPlace) {
  style.overflow = TextOverflow::ResizeHeight;
  style.box = {30, 0};
  // The runs split the text at 0, 8, 10 and 13: the tag "[ff0000]", then "ab", then "[-]", then "
  // cd". Hidden characters keep their positions in the count but have no width.
  const TextRun runs[] = {{.start = 0, .hidden = true},
                          {.start = 8, .color = {1, 0, 0}},
                          {.start = 10, .hidden = true},
                          {.start = 13}};
  layout.Set("[ff0000]ab[-] cd", style, runs);
  // "ab cd" would be 50 wide in a box of 30, so it takes two lines, each 20 wide and 20 high.
  EXPECT_EQ(layout.Size(), Vec2(20, 40));
  EXPECT_EQ(layout.CharacterBox(9), (Rect{10, -20, 10, 20}));   // b
  EXPECT_EQ(layout.CharacterBox(15), (Rect{10, -40, 10, 20}));  // d
  EXPECT_EQ(layout.CharacterAt({15, -25}), 15);
  // A point to the right of the first line finds its last visible character, b. With true as
  // second argument a point must really lie on a character, or the answer is -1.
  EXPECT_EQ(layout.CharacterAt({500, -5}), 9);
  EXPECT_EQ(layout.CharacterAt({500, -5}, true), -1);
}

TEST_F(TextLayoutTest, BreaksLinesWhereReadersExpectIt) {
  const struct {
    // Divided by 10, this is the number of characters that fit on a line.
    float width;
    std::string text;
    std::vector<std::string> lines;
  } cases[] = {
      {50, "one two three", {"one", "two", "three"}},
      {70, "one  two ", {"one", "two"}},
      {40, "abcdefg hi", {"abcd", "efg", "hi"}},  // a word that is too long is cut
      {90, "well-known 10-20", {"well-", "known", "10-20"}},
      {60, "to [\u200Bu]ab", {"to", "[\u200Bu]ab"}},           // as a player's name is escaped
      {70, "wait 12 s. 3 days", {"wait", "12 s. 3", "days"}},  // a unit of one letter stays with its number
      {40, "a\n\nb\n", {"a", "", "b", ""}},
      {40, "点亮了红灯", {"点亮了红", "灯"}},
      {40, "点亮了灯笼", {"点亮了", "灯笼"}},          // a common word stays whole
      {40, "点亮红灯，开门", {"点亮红", "灯，开门"}},  // no comma at the start
      {40, "点亮了（推荐）", {"点亮了", "（推荐）"}},  // no opening bracket at the end
      {50, "第3章abc开始", {"第3章", "abc开始"}},      // foreign words stay whole
  };
  // The height follows the text here, so a box 0 high cuts nothing off and the width alone decides
  // the breaks.
  style.overflow = TextOverflow::ResizeHeight;
  for (const auto& [width, text, lines] : cases) {
    style.box = {width, 0};
    EXPECT_EQ(LinesOf(text), lines) << text;
  }
}

TEST_F(TextLayoutTest, CentredLinesAreAboutEqual) {
  style.overflow = TextOverflow::ResizeHeight;
  style.align = TextAlign::Center;
  style.box = {110, 0};
  // Filling the first line as far as possible would give "one two six", exactly 110 wide, and
  // leave "ten" alone. Centred text is balanced to 70 and 70 instead.
  EXPECT_THAT(LinesOf("one two six ten"), ElementsAre("one two", "six ten"));
  // The forced break ends the balancing, so the last "one" has no influence on the lines before
  // it.
  EXPECT_THAT(LinesOf("one two six ten\none"), ElementsAre("one two", "six ten", "one"));
  EXPECT_THAT(LinesOf("abcdefghijklm no"), ElementsAre("abcdefghijk", "lm no"));  // a cut word stays as it is
  style.box = {40, 0};
  EXPECT_THAT(LinesOf("点亮了灯笼"), ElementsAre("点亮了", "灯笼"));
}

TEST_F(TextLayoutTest, FitsIntoItsBox) {
  style.overflow = TextOverflow::Clamp;
  style.box = {50, 45};
  // Two lines are 40 high and fit into 45; a third would need 60 and is left out, which Complete
  // then reports.
  EXPECT_THAT(LinesOf("one two three"), ElementsAre("one", "two"));
  EXPECT_FALSE(layout.Complete());
  style.overflow = TextOverflow::Shrink;
  EXPECT_THAT(LinesOf("one two three"), ElementsAre("one", "two", "three"));
  EXPECT_TRUE(layout.Complete());
  // Three lines of 15 fill the height of 45. A character is then 7.5 wide, so "three" takes 37.5,
  // while "one two" would take 52.5 and still has to break.
  EXPECT_EQ(layout.FontSize(), 15);
  EXPECT_EQ(layout.Size(), Vec2(37.5f, 45));
}

TEST_F(TextLayoutTest, AlignsLinesWithinTheBox) {
  style.overflow = TextOverflow::ResizeHeight;
  style.box = {100, 0};
  const std::pair<TextAlign, float> cases[] = {
      {TextAlign::Left, 0}, {TextAlign::Center, 10}, {TextAlign::Right, 20}};
  // The first line, "aaaa bbb", is 80 wide in a box of 100. The 20 left over go behind it, half
  // before it, or all before it.
  for (const auto& [align, left] : cases) {
    style.align = align;
    layout.Set("aaaa bbb cccc", style);
    EXPECT_EQ(layout.Lines()[0].left, left);
  }
  style.align = TextAlign::Center;
  layout.Set("点亮？", style);
  EXPECT_NEAR(layout.Lines()[0].left, 39.4f, 0.01f);  // half of the mark is blank
  style.align = TextAlign::Justified;
  layout.Set("aaaa bbb cccc", style);
  // The first b would stand at 50. The line has a single blank, which takes all 20 left over and
  // pushes it to 70.
  EXPECT_EQ(layout.CharacterBox(5).x, 70);  // the blank grew
  EXPECT_EQ(layout.CharacterBox(9).x, 0);   // the last line did not
}

TEST_F(TextLayoutTest, TheLongestSymbolWins) {
  layout.Set("a(hi)(b", style);
  // Both "(" and "(hi)" match at the first bracket and the longer one is taken; at the second only
  // "(" matches. Seven characters thus become four pictures, with four corners each.
  EXPECT_EQ(layout.Size().x, 10 + 15 + 10 + 10);
  Quads quads;
  layout.AddQuads(quads);
  EXPECT_EQ(quads.size(), 4 * 4u);
}

TEST_F(TextLayoutTest, CountsAsPlayersDo) {
  layout.Set("a😀b", style);
  // The emoji takes positions 1 and 2, so b is at 3 and the end of the text at 4. Anything beyond
  // the end throws.
  EXPECT_EQ(layout.CharacterBox(2), layout.CharacterBox(1));  // both halves of one character
  EXPECT_EQ(layout.CharacterBox(3).x, 20);
  EXPECT_EQ(layout.CharacterBox(4).x, 30);  // the cursor behind the text
  EXPECT_THROW(layout.CharacterBox(5), GameError);
  layout.Set("a ", style);
  EXPECT_GT(layout.CharacterBox(2).x, layout.CharacterBox(1).x) << "the cursor behind a blank";
}

TEST_F(TextLayoutTest, ReadsFromRightToLeft) {
  const auto real = Font::Read(ReadFont("text.font"), "text", ReadFont);
  // The style holds a bare pointer, so the font must live for as long as the layout is used with
  // it.
  style.font = real.get();
  // The Arabic word takes positions 0 to 4, the digits 7 and 8, and the Latin letters 11 to 13.
  layout.Set("اليوم (12) abc", style);
  EXPECT_TRUE(layout.RightToLeft());
  EXPECT_GT(layout.CharacterBox(0).x, layout.CharacterBox(1).x);
  EXPECT_GT(layout.CharacterBox(0).x, layout.CharacterBox(7).x);
  EXPECT_LT(layout.CharacterBox(7).x, layout.CharacterBox(8).x);  // numbers and foreign words do not turn
  EXPECT_LT(layout.CharacterBox(11).x, layout.CharacterBox(12).x);
  EXPECT_LT(layout.CharacterBox(11).x, layout.CharacterBox(7).x);
  // The cursor stands on the side where reading enters the character: the right edge of an Arabic
  // letter, the left edge of a Latin one.
  EXPECT_EQ(layout.CursorBefore(0), layout.CharacterBox(0).Right());
  EXPECT_EQ(layout.CursorBefore(11), layout.CharacterBox(11).x);
  EXPECT_EQ(layout.CursorBefore(14), layout.CharacterBox(13).Right())
      << "where the next foreign letter comes";

  SetReadsFromRight(true);
  layout.Set("فاز #b", style);
  EXPECT_LT(layout.CharacterBox(4).x, layout.CharacterBox(5).x) << "the mark of a name";
  // The two invisible marks at 1 and 3 count as characters, so the digits are at 0 and 4. They
  // make the first digit stand on the right.
  layout.Set("1\u200F:\u200F2", style);
  EXPECT_GT(layout.CharacterBox(0).x, layout.CharacterBox(4).x) << "a score, as its players stand";
  layout.Set("Bao فاز +5%", style);
  // The switch applies to the whole program, not to this style, so it is turned back once the last
  // layout that needs it is made. The checks below read that finished layout.
  SetReadsFromRight(false);
  EXPECT_TRUE(layout.RightToLeft());
  EXPECT_GT(layout.CharacterBox(0).x, layout.CharacterBox(4).x);
  EXPECT_LT(layout.CharacterBox(8).x, layout.CharacterBox(9).x);  // signs stay on their side of a number
  EXPECT_LT(layout.CharacterBox(9).x, layout.CharacterBox(10).x);
  // An Arabic word at the start isn't enough to turn a mostly Latin sentence.
  layout.Set("فاز has won the game", style);
  EXPECT_FALSE(layout.RightToLeft());
}

TEST_F(TextLayoutTest, AClockStandsStillWhileItRuns) {
  for (const std::string_view name : {"text.font", "display.font"}) {
    const auto real = Font::Read(ReadFont(name), name, ReadFont);
    style.font = real.get();
    const auto width = [&](std::string_view text) {
      layout.Set(text, style);
      return layout.Size().x;
    };
    // In these fonts a 1 is narrower than other digits, so a running clock would jitter unless its
    // digits got equal room. A time behind a date and a plain number keep their natural widths, as
    // the two checks after the next one show.
    EXPECT_FLOAT_EQ(width("Ends in 11:21:11"), width("Ends in 11:21:50")) << name;
    EXPECT_FLOAT_EQ(width("next 0:11"), width("next 0:28")) << name;
    EXPECT_LT(width("28 Dec, 11:11"), width("28 Dec, 20:46")) << name;
    EXPECT_LT(width("111"), width("444")) << name;
    // Measures from the left edge of one picture to that of the next, at four corners each. It
    // takes the last two pictures after leaving out as many at the end as behind says.
    const auto apart = [&](std::string_view text,
                           size_t behind = 0) {  // its last two digits, or those before
      layout.Set(text, style);
      Quads quads;
      layout.AddQuads(quads);
      const size_t last = quads.size() - 4 * behind;
      return quads[last - 4].position.x - quads[last - 8].position.x;
    };
    for (const std::string_view number : {"00", "12", "26"})
      EXPECT_NEAR(apart(Join("0:00:", number)), apart(number), 1) << name << number << ": a pixel at most";
    // Leaving out 2 or 5 pictures makes a colon the last one, so this measures from the 1 before
    // it to the colon.
    for (const size_t number : {2, 5})
      EXPECT_NEAR(apart("11:11:00", number), apart("21:21:00", number), 1)
          << name << ": no gap before a colon";
    // Leaving out 7 makes the clock's first 1 the last picture, and this measures its distance
    // from what is drawn before it.
    EXPECT_NEAR(apart("in 11:00:00", 7), apart("in 11", 1), 0.1f) << name << ": nor behind the word";
  }
}

TEST_F(TextLayoutTest, EmojiAreOneSignEachAndLeaveBlanksAsTheyAre) {
  for (const std::string_view name : {"text.font", "strong.font", "display.font"}) {
    const auto real = Font::Read(ReadFont(name), name, ReadFont);
    style.font = real.get();
    const auto width = [&](std::string_view text) {
      layout.Set(text, style);
      return layout.Size().x;
    };
    // The width of a blank is what it adds between two letters. Between two emoji it must add the
    // same.
    const float smile = width("😀"), blank = width("a a") - width("aa");
    EXPECT_GT(smile, 15) << name;
    EXPECT_NEAR(width("a😀 😀a") - width("a😀😀a"), blank, 0.5) << name;
    // Each of these consists of several code points, for a skin tone, a style, a family or a flag,
    // but must be as wide as a single emoji.
    for (const std::string_view one : {"👍🏽", "❤️", "👨‍👩‍👧", "🇫🇷"})
      EXPECT_NEAR(width(one), smile, 1) << name << one;
  }
}

TEST_F(TextLayoutTest, RareLettersAreReadOnceTheyAreNeeded) {
  for (const std::string_view name : {"text.font", "strong.font", "display.font"}) {
    const auto real = Font::Read(ReadFont(name), name, ReadFont);
    style.font = real.get();
    const size_t usual = real->Faces().size();
    // Common scripts, emoji and invisible marks must not bring in further faces.
    layout.Set("Hé 你\u200F\u3000مر 😀\u200D", style);
    EXPECT_EQ(real->Faces().size(), usual) << name;
    for (const std::string_view letter : {"Я", "ω", "ế", "가", "뷁", "あ", "気", "國", "ก", "न"}) {
      // Setting the text is what loads a face for the letter. The check then asks the faces
      // themselves, because a box drawn in place of the letter would also have a size.
      layout.Set(letter, style);
      std::string_view left = letter;
      const auto draws = [code = NextCharacter(left)](const Font::Face& face) {
        return face.face->Has(code);
      };
      EXPECT_TRUE(std::ranges::any_of(real->Faces(), draws)) << name << ": " << letter;
    }
  }
}

TEST_F(TextLayoutTest, AnAbsurdBlurStaysNearItsLetter) {
  const auto real = Font::Read(ReadFont("text.font"), "text", ReadFont);
  style.font = real.get();
  style.layers[0] = {.color = {}, .offset = {}, .grow = 1e5f, .blur = 1e5f};
  layout.Set("a", style);
  Quads quads;
  layout.AddQuads(quads);
  // One quad belongs to the layer and one to the letter itself.
  ASSERT_EQ(quads.size(), 2 * 4u);
  for (const Vertex& corner : quads) EXPECT_LT(std::abs(corner.position.x), 200);
}

TEST_F(TextLayoutTest, ABrokenFontIsToldAndDrawsBoxes) {
  LoggedLines log;
  const auto read = [](std::string_view name) -> std::string {
    return name == "torn.ttf" ? "no font" : ReadFont(name);
  };
  // One face is damaged and one is missing, but the good one between them still loads. The log
  // names both failures in the order of the list.
  const auto half = Font::Read(R"({"faces": ["torn.ttf", "Cabin-Bold.ttf", "gone.ttf"]})", "half", read);
  EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("font half, faces: torn.ttf is no usable font"),
                                      HasSubstr("font half, faces: no file gone.ttf")));
  style.font = half.get();
  layout.Set("ab", style);
  EXPECT_GT(layout.Size().x, 10);

  // The description breaks off, so no face can be read at all. The layout still gets a usable
  // font, with one box for each character.
  const auto none = Font::Read("{\"faces\": [", "none", read);
  EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("font none: ")));
  style.font = none.get();
  layout.Set("ab", style);
  Quads quads;
  layout.AddQuads(quads);
  EXPECT_EQ(quads.size(), 2 * 4u);
}

}  // namespace
}  // namespace game
