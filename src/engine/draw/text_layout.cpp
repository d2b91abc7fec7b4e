/*
 * Turns a text and its runs into placed glyphs, strokes and boxes; y grows upwards, so lines lie
 * at 0 and below. Set() collects the characters, has them shaped once and hands them to a Setter,
 * which breaks them into lines, at smaller sizes if they must shrink, and then places line after
 * line. Shaped widths are parts of the letter size, so a new size needs new breaks but no new
 * shaping. The Setter counts characters by index, while the results that CharacterAt() and the
 * others read count places, of which a code above 0xFFFF takes two.
 */
#include "engine/draw/text_layout.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/font_face.h"
#include "engine/draw/line_break.h"
#include "engine/draw/shaped_text.h"
#include "engine/text.h"

namespace game {
namespace {

constexpr float kSmallestSize = 6;  // text does not shrink below
// Time and memory grow with these, and layouts may write any number.
constexpr float kLargestSize = 512;
constexpr float kWidestEffect = 32;
constexpr float kEnough = 0.01f;     // lengths this close are equal
constexpr size_t kEvened = 4;        // more lines look like a page, and stay full
constexpr float kHalfBlank = 0.22f;  // of its size, half of the blank that ends a Chinese mark

// The measures of a font for one size of letters.
struct Measures {
  float ascent = 0;
  float line_height = 0;
  float underline = 0;
  float thickness = 0;
};

// The first face alone decides, so that lines stay equally high whichever face a glyph comes from.
// A font that is no bitmap needs at least one face.
Measures Measure(const Font& font, const TextStyle& style, float size) {
  Measures measures;
  if (font.IsBitmap()) {
    measures = {0, font.LineHeight() / font.Size() * size, 0, size / 16};
  } else {
    const FontFace& face = *font.Faces()[0].face;
    measures = {face.ascent * size, face.line_height * size, face.underline * size, face.thickness * size};
  }
  // A height set by the style is shared out above and below the letters: 30 instead of the font's
  // 20 moves the base line down by 5.
  if (style.line_height > 0) {
    measures.ascent += (style.line_height - measures.line_height) / 2;
    measures.line_height = style.line_height;
  }
  return measures;
}

}  // namespace

// Breaks the shaped text into lines and gives everything its place.
class TextLayout::Setter {
 public:
  Setter(TextLayout& out, const Font& font, ShapedText& text)
      : out_(out),
        style_(out.style_),
        font_(font),
        text_(text),
        count_(static_cast<int>(text.characters.size())) {}

  // Works on the `lines_` that the last Break() left, which therefore must have run at the size
  // that is kept.
  void Run() {
    float size = SizeThatFits();
    // Rather than become unreadably small, the text starts again at its full size, and words may
    // now be cut without counting as a misfit.
    if (size < kReadableShare * style_.size) {
      cuts_words_ = true;
      size = SizeThatFits();
    }
    out_.font_size_ = size;
    measures_ = Measure(font_, style_, size);
    out_.line_height_ = measures_.line_height;
    // Only a complete text may be evened: its last line surely ends a paragraph, and
    // EvenParagraphs() looks for that end without checking the bounds.
    if ((style_.align == TextAlign::Center || cuts_words_) && out_.complete_) EvenParagraphs(size);
    float widest = 0;
    for (const Range& line : lines_) widest = std::max(widest, line.width);
    // The spacing lies between lines only, so the one that TopOf() counts after the last line is
    // taken off again.
    out_.size_ = {widest, TopOf(lines_.size()) - (lines_.empty() ? 0 : style_.spacing.y)};
    // Without a box to align in, the lines align to the widest of them.
    aligned_width_ =
        style_.overflow == TextOverflow::ResizeFreely || style_.box.x <= 0 ? widest : style_.box.x;
    for (const Range& line : lines_) PlaceLine(line);
    // Without characters PlaceLine() never runs, so the one box behind the text gets its x here.
    if (lines_.empty()) {  // a cursor stands where the first letter will
      out_.boxes_.back().x = style_.align == TextAlign::Center  ? aligned_width_ / 2
                             : style_.align == TextAlign::Right ? aligned_width_
                                                                : 0;
    }
  }

 private:
  struct Range {
    int first, end;  // characters
    float width;
    bool ends_paragraph;
  };

  float Width(int character, float size) const {
    return text_.characters[static_cast<size_t>(character)].width * size + style_.spacing.x;
  }
  char32_t Code(int character) const { return text_.characters[static_cast<size_t>(character)].code; }
  float TopOf(size_t line) const {
    return static_cast<float>(line) * (measures_.line_height + style_.spacing.y);
  }

  float SizeThatFits() {
    float size = style_.size;
    // Goes down in steps of 1 and ends exactly on the smallest size, as in 7.5, 6.5, 6. A style
    // that begins below that is not made larger, and text that still doesn't fit keeps the last
    // size tried.
    while (!Break(size) && style_.overflow == TextOverflow::Shrink && size > kSmallestSize) {
      size = std::max(kSmallestSize, size - 1);
    }
    return size;
  }

  // Whether all fits, without a word being cut that should stay whole.
  bool Break(float size) {
    lines_.clear();
    measures_ = Measure(font_, style_, size);
    const bool boxed = style_.overflow == TextOverflow::Clamp || style_.overflow == TextOverflow::Shrink;
    size_t most = style_.max_lines > 0 ? static_cast<size_t>(style_.max_lines) : SIZE_MAX;
    if (boxed && style_.box.y > 0) {
      const float height = measures_.line_height + style_.spacing.y;
      // The last line needs no spacing below it, so one is added to the box: with lines of 20, a
      // spacing of 4 and a box of 44, 48 / 24 gives 2 lines. One line is allowed even in a box
      // that is too low.
      const float lines = (style_.box.y + style_.spacing.y + kEnough) / height;
      most = std::min(most, std::max(size_t(1), TruncTo<size_t>(lines)));
    }
    // Text that shrinks and has room for one line stays unbroken, so that its width makes it
    // shrink. Once a smaller size makes room for a second line, it wraps.
    const bool wraps = style_.overflow != TextOverflow::ResizeFreely && style_.box.x > 0 &&
                       !(style_.overflow == TextOverflow::Shrink && most == 1);
    const float limit = wraps ? style_.box.x + kEnough : std::numeric_limits<float>::max();
    bool fits = true;
    out_.complete_ = true;
    // A line feed at the very end opens one more, empty line. In the other cases BreakLine()
    // returns `count_` + 1 after the last line, which ends the loop.
    for (int at = 0; at < count_ || (at == count_ && count_ > 0 && Code(count_ - 1) == '\n');) {
      if (lines_.size() == most) {
        out_.complete_ = false;
        return false;
      }
      bool cut = false;
      at = BreakLine(at, size, limit, cut);
      fits = fits && !cut;
    }
    // Catches what wrapping doesn't: a line that was never wrapped, or a single character wider
    // than the box.
    if (boxed && style_.box.x > 0) {
      fits = fits && std::all_of(lines_.begin(), lines_.end(),
                                 [this](const Range& line) { return line.width <= style_.box.x + kEnough; });
    }
    return fits;
  }

  void EvenParagraphs(float size) {
    for (size_t from = 0, end = 0; from < lines_.size(); from = end) {
      while (!lines_[end++].ends_paragraph) {
      }
      if (end - from > 1 && end - from <= kEvened) EvenParagraph(from, end, size);
    }
  }

  // Breaks it at the least width that takes no more lines, so that no word stands alone on the last one.
  void EvenParagraph(size_t from, size_t end, float size) {
    // Trial lines are appended behind all others, copied over the paragraph if they fit, and
    // removed again, so a failed trial changes nothing.
    const size_t all = lines_.size();
    // No limit below the mean width could hold the text in as many lines. Lines of 200 and 40 give
    // a search between 120 and 200, which first tries 160.
    float least = 0, most = 0;
    for (size_t i = from; i < end; ++i) {
      least += lines_[i].width / static_cast<float>(end - from);
      most = std::max(most, lines_[i].width);
    }
    // A quarter of the letter size is close enough; at size 16 the search ends within 4.
    while (most - least > size / 4) {
      const float limit = (least + most) / 2;
      bool cut = false;
      int at = lines_[from].first;
      for (size_t i = from; i < end && !cut; ++i) at = BreakLine(at, size, limit, cut);
      const bool fits = !cut && lines_.back().ends_paragraph;
      for (size_t i = from; i < end && fits; ++i) lines_[i] = lines_[all + i - from];
      lines_.erase(lines_.begin() + static_cast<ptrdiff_t>(all), lines_.end());
      (fits ? most : least) = limit;
    }
  }

  // A unit of one letter stays with its number, as in "5 s".
  bool IsUnit(int at) const {
    // The letter must stand alone: "5 s" holds together, but "5 seconds" may be broken after the
    // blank.
    const auto is_letter = [](char32_t c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); };
    return at >= 2 && Code(at - 1) == ' ' && Code(at - 2) >= '0' && Code(at - 2) <= '9' &&
           is_letter(Code(at)) && (at + 1 == count_ || !is_letter(Code(at + 1)));
  }

  // A number is never cut, or it would look like two.
  bool MayCut(int at) const {
    // Looks at the character before, so `at` must not be 0; BreakLine() asks only behind the first
    // character of a line.
    const auto is_digit = [this](int i) { return Code(i) >= '0' && Code(i) <= '9'; };
    return cuts_words_ && !is_digit(at - 1) && !is_digit(at);
  }

  // Adds the line that begins at `first` and returns where the next one begins.
  int BreakLine(int first, float size, float limit, bool& cut) {
    // Takes characters until one crosses the limit, then goes back to the last allowed break.
    // `cut` tells that there was none and a word was split against the rules.
    float width = 0;
    int next = -1;  // the last place where the line may end
    int at = first;
    for (; at < count_ && Code(at) != '\n'; ++at) {
      if (at > first && CanBreakBetween(Code(at - 1), Code(at)) && !IsUnit(at)) next = at;
      width += Width(at, size);
      // The spacing behind the last character doesn't count, and blanks may hang over the edge,
      // since AddLine() drops them. The first character is always taken, however wide, or the loop
      // in Break() would never advance.
      if (width - style_.spacing.x > limit && !IsBlank(Code(at)) && at > first) {
        // Where cutting is allowed it wins over an earlier break, so the line is filled up.
        // Between digits the earlier break holds.
        if (MayCut(at)) next = at;
        cut = next < 0;
        if (cut) next = at;
        AddLine(first, next, size, /*ends_paragraph=*/false);
        return next;
      }
    }
    AddLine(first, at, size, /*ends_paragraph=*/true);
    // Steps over the line feed, or past the end of the text.
    return at + 1;
  }

  void AddLine(int first, int end, float size, bool ends_paragraph) {
    while (end > first && IsBlank(Code(end - 1))) --end;
    float width = 0;
    for (int i = first; i < end; ++i) width += Width(i, size);
    // An empty line would come out at minus one spacing without the lower bound of 0.
    lines_.push_back({first, end, std::max(0.0f, width - style_.spacing.x), ends_paragraph});
  }

  // The right half of Chinese punctuation is blank, which the eye doesn't count to a line.
  bool EndsHalfBlank(const Range& line) const {
    constexpr std::u32string_view kMarks = U"、。，：；？！";
    return line.end > line.first && kMarks.find(Code(line.end - 1)) != kMarks.npos;
  }

  void PlaceLine(const Range& line) {
    // Counts the lines already placed, so it must be read before this one is added, and lines must
    // be placed from the top down.
    const float top = -TopOf(out_.lines_.size());
    const float room = aligned_width_ - line.width;
    float x = 0;
    float stretch = 0;  // added to each blank
    if (style_.align == TextAlign::Center)
      x = room / 2 + (EndsHalfBlank(line) ? kHalfBlank * out_.font_size_ : 0);
    if (style_.align == TextAlign::Right) x = room;
    // The last line of a paragraph keeps its natural blanks. In others a room of 80 with 4 blanks
    // widens each by 20.
    if (style_.align == TextAlign::Justified && !line.ends_paragraph) {
      int blanks = 0;
      for (int i = line.first; i < line.end; ++i) blanks += IsBlank(Code(i));
      if (blanks > 0) stretch = room / static_cast<float>(blanks);
    }
    // From an index to a place in the text; an index behind the last character leads to the extra
    // box at the end.
    const auto place = [this](int character) {
      return character < count_ ? text_.characters[static_cast<size_t>(character)].place
                                : static_cast<int>(out_.boxes_.size()) - 1;
    };
    out_.lines_.push_back({place(line.first), place(line.end), x, line.width, top});
    float cursor = x;
    OrderPieces(line);
    for (const ShapedText::Piece& piece : order_) x = PlacePiece(piece, line, x, top, stretch);
    // Right() is the side where reading goes on, even for a letter read from the right, as its box
    // has a negative width.
    if (line.end > line.first) cursor = out_.boxes_[static_cast<size_t>(place(line.end - 1))].Right();
    // These boxes have no width and only hold a cursor. The loop also gives one to the first
    // character that is not blank; if the next line begins with it, placing that line overwrites
    // the box.
    for (int i = line.end;; ++i) {  // also behind the blanks that end the line
      PlaceBox(place(i), {cursor, top - measures_.line_height, 0, measures_.line_height});
      if (i >= count_ || !IsBlank(Code(i))) break;
      cursor += out_.right_to_left_ ? -Width(i, out_.font_size_) : Width(i, out_.font_size_);
    }
  }

  // The pieces of the line as they stand from left to right.
  void OrderPieces(const Range& line) {
    order_.clear();
    uint8_t highest = 0;
    // A piece that reaches over the line's ends is taken whole; PlacePiece() skips the glyphs
    // outside.
    for (const ShapedText::Piece& piece : text_.pieces) {
      if (piece.end <= line.first || piece.first >= line.end) continue;
      order_.push_back(piece);
      highest = std::max(highest, piece.level);
    }
    // As in the Unicode bidirectional algorithm, stretches of each level and above are reversed,
    // from the highest level down. Pieces A B C D of levels 1 2 2 1 become A C B D, then D B C A,
    // so B and C keep their own order.
    for (uint8_t level = highest; level > 0; --level) {
      for (auto from = order_.begin(); from != order_.end();) {
        const auto inside = [level](const ShapedText::Piece& piece) { return piece.level >= level; };
        from = std::find_if(from, order_.end(), inside);
        const auto to = std::find_if_not(from, order_.end(), inside);
        std::reverse(from, to);
        from = to;
      }
    }
  }

  float PlacePiece(const ShapedText::Piece& piece, const Range& line, float x, float top, float stretch) {
    const float size = out_.font_size_;
    const float base = top - measures_.ascent;
    int last = -1;
    // Glyphs are set from left to right in either direction, so `x` only has to be moved on by
    // each advance.
    for (int i = piece.first_glyph; i < piece.end_glyph; ++i) {
      const ShapedText::Glyph& glyph = text_.glyphs[static_cast<size_t>(i)];
      if (glyph.character < line.first || glyph.character >= line.end) continue;
      const auto& character = text_.characters[static_cast<size_t>(glyph.character)];
      // Several glyphs can belong to one character, which gets its boxes and strokes once, with
      // the first of them.
      if (glyph.character != last) {
        PlaceBoxes(piece, line, glyph.character, x, top, stretch);
        last = glyph.character;
      }
      if (!IsBlank(character.code)) {
        out_.glyphs_.push_back({{x + glyph.offset.x * size, base + glyph.offset.y * size},
                                glyph.glyph,
                                glyph.face,
                                character.run,
                                glyph.advance > 0.9f});
      }
      x += glyph.advance * size;
      // Marks above a letter are glyphs of the same character; the space follows the last of them.
      const bool more =
          i + 1 < piece.end_glyph && text_.glyphs[static_cast<size_t>(i) + 1].character == glyph.character;
      if (!more) x += SpaceAfter(glyph.character, stretch);
    }
    return x;
  }

  // What the spacing adds behind a glyph that stands for one or several characters.
  float SpaceAfter(int character, float stretch) const {
    // Three characters in one glyph at a spacing of 2 add 6, as much as Width() counts for them,
    // so that boxes and glyphs stay in step.
    const int count = text_.characters[static_cast<size_t>(character)].count;
    return (IsBlank(Code(character)) ? stretch : 0) + style_.spacing.x * static_cast<float>(count);
  }

  void PlaceBoxes(const ShapedText::Piece& piece, const Range& line, int first, float x, float top,
                  float stretch) {
    // The characters that share one glyph each get their own box.
    const int end = std::min(first + text_.characters[static_cast<size_t>(first)].count, line.end);
    for (int n = 0; n < end - first; ++n) {
      // From the right, the last character stands leftmost, so they are taken backwards.
      const int i = piece.level % 2 ? end - 1 - n : first + n;
      const auto& character = text_.characters[static_cast<size_t>(i)];
      const float width = Width(i, out_.font_size_) + (IsBlank(character.code) ? stretch : 0);
      const bool from_right = piece.level % 2;
      // Begins at the edge where reading enters the letter: at x 10 and width 8, one read from the
      // right gets x 18 and width -8. CursorBefore() relies on this.
      const Rect box = {from_right ? x + width : x, top - measures_.line_height, from_right ? -width : width,
                        measures_.line_height};
      PlaceBox(character.place, box);
      // Both places of such a character lead to the same box.
      if (character.code > 0xFFFF) PlaceBox(character.place + 1, box);
      AddStrokes(character, x, width, top - measures_.ascent);
      x += width;
    }
  }
  void PlaceBox(int place, const Rect& box) { out_.boxes_[static_cast<size_t>(place)] = box; }

  void AddStrokes(const ShapedText::Character& character, float x, float width, float base) {
    const TextRun& run = out_.runs_[character.run];
    const auto add = [&](float middle) {
      const Rect area = {x, middle - measures_.thickness / 2, width, measures_.thickness};
      // Lengthens the last stroke if this one continues it at the same height in the same run, so
      // a line under a word is one piece instead of one for each letter.
      if (!out_.strokes_.empty()) {
        Stroke& before = out_.strokes_.back();
        if (before.run == character.run && before.area.y == area.y &&
            std::abs(before.area.Right() - area.x) < kEnough) {
          before.area.width += width;
          return;
        }
      }
      out_.strokes_.push_back({area, character.run});
    };
    if (run.underline) add(base - measures_.underline);
    if (run.strike) add(base + out_.font_size_ * 0.28f);
  }

  TextLayout& out_;
  const TextStyle& style_;
  const Font& font_;
  ShapedText& text_;
  int count_;
  Measures measures_;
  bool cuts_words_ = false;  // where that keeps the text readable
  float aligned_width_ = 0;
  // Shared by all Setters to keep their memory from text to text, so only one text may be set at a
  // time.
  static inline std::vector<Range> lines_;
  static inline std::vector<ShapedText::Piece> order_;
};

void TextLayout::Set(std::string_view text, const TextStyle& style, std::span<const TextRun> runs) {
  static ShapedText shaped;  // keeps its memory for the next text
  style_ = style;
  style_.size = std::min(kLargestSize, style.size);
  for (TextLayer& layer : style_.layers) {
    layer.grow = std::min(kWidestEffect, layer.grow);
    layer.blur = std::min(kWidestEffect, layer.blur);
  }
  runs_.assign(runs.begin(), runs.end());
  // There must be a run from place 0 on. Where one is put in front, the run numbers in glyphs and
  // strokes are one higher than in `runs`.
  if (runs_.empty() || runs_[0].start > 0) runs_.insert(runs_.begin(), TextRun());
  glyphs_.clear();
  strokes_.clear();
  lines_.clear();
  size_ = {};
  complete_ = true;

  shaped.characters.clear();
  int place = 0;
  size_t run = 0;
  // Runs must be sorted by their start; of several that start at one place, the last applies.
  while (!text.empty()) {
    while (run + 1 < runs_.size() && runs_[run + 1].start <= place) ++run;
    const char32_t code = NextCharacter(text);
    // What is left out still takes its place in the text, so indices stay right; its box remains
    // empty.
    if (!runs_[run].hidden && code != '\r') {
      shaped.characters.push_back({code, place, static_cast<uint16_t>(run), 0, 0});
    }
    place += code > 0xFFFF ? 2 : 1;
  }
  // One more than there are places, for the cursor behind the text.
  boxes_.assign(static_cast<size_t>(place) + 1, Rect());
  const Font* font = style.font.Get();
  // Without a font there are no lines, and CharacterAt() returns -1.
  if (!font) return;
  shaped.Shape(*font);
  right_to_left_ = shaped.right_to_left;
  Setter(*this, *font, shaped).Run();
}

int TextLayout::CharacterAt(Vec2 point, bool precise) const {
  if (lines_.empty()) return -1;
  const auto below = [&](const Line& line) { return point.y > line.top - line_height_; };
  // The first line whose lower edge is below the point: a point above the text gets the first
  // line, one below it the last.
  auto line = std::find_if(lines_.begin(), lines_.end(), below);
  if (line == lines_.end()) --line;
  int nearest = -1;
  float least = std::numeric_limits<float>::max();
  for (int i = line->start; i < line->end; ++i) {
    const Rect box = CharacterBox(i);
    // Hidden characters have empty boxes and cannot be hit.
    if (box.width <= 0) continue;
    if (box.Contains(point)) return i;
    // How far the point is from the nearer side: for a box from 10 to 20 and a point at 26, 11 - 5
    // = 6.
    const float distance = std::abs(point.x - box.Centre().x) - box.width / 2;
    if (distance < least) {
      least = distance;
      nearest = i;
    }
  }
  if (precise) return -1;
  return nearest < 0 ? line->start : nearest;
}

Rect TextLayout::CharacterBox(int index) const {
  if (index < 0 || static_cast<size_t>(index) >= boxes_.size()) {
    throw GameError(Join("character ", index, " of ", boxes_.size()));
  }
  const Rect& box = boxes_[static_cast<size_t>(index)];
  // Gives boxes read from the right a positive width again, so callers need not know the
  // direction.
  return {std::min(box.x, box.Right()), box.y, std::abs(box.width), box.height};
}

// The left edge of a letter read from the left, the right edge of one read from the right. The
// index behind the last place is valid; beyond it, or below 0, at() throws.
float TextLayout::CursorBefore(int index) const { return boxes_.at(static_cast<size_t>(index)).x; }

}  // namespace game
