#pragma once

#include <array>
#include <span>
#include <string_view>
#include <vector>

#include "engine/draw/font.h"
#include "engine/draw/vertex.h"

namespace game {

enum class TextAlign { Left, Center, Right, Justified };
enum class TextOverflow {
  ResizeFreely,  // lines break only at line feeds
  ResizeHeight,  // lines break at `box.x`, any number of them
  Clamp,         // what does not fit into the box is left out
  Shrink,        // the letters get smaller until all fits into the box
};

// A copy of the letters below them: a shadow, an outline, a lower edge.
struct TextLayer {
  Color color = {0, 0, 0, 0};  // without alpha the layer is not drawn
  Vec2 offset;                 // y upwards
  float grow = 0;              // wider by so much on each side
  float blur = 0;
  bool operator==(const TextLayer&) const = default;
};

struct TextStyle {
  Ref<Font> font;
  float size = 20;
  Vec2 spacing;           // added between letters and between lines
  float line_height = 0;  // 0: the font's own
  TextAlign align = TextAlign::Left;
  TextOverflow overflow = TextOverflow::ResizeFreely;
  Vec2 box;           // 0: no limit
  int max_lines = 0;  // 0: any number
  Color top = {};     // colours of the upper and lower end of each letter
  Color bottom = {};
  std::array<TextLayer, 3> layers;  // lowest first

  bool operator==(const TextStyle&) const = default;
};

// From `start` on (in UTF-16 units) until the next run, the text looks like this.
struct TextRun {
  int start = 0;
  Color color = {};  // multiplied with the style's colours
  bool underline = false;
  bool strike = false;
  bool hidden = false;  // markup: takes part in the counting, but has no place and no image
};

// Text set in lines. Everything is known once Set() returns. Lengths are units of the logical screen; the
// upper left corner of the text is the origin, x goes right and y up, so that the lines have negative y.
// Lines are aligned within the box, or within the widest line if the text resizes freely. Characters are
// counted in UTF-16 units.
class TextLayout {
 public:
  struct Line {
    int start = 0;  // first character
    int end = 0;    // behind the last one, without the blanks or the line feed that ended the line
    float left = 0;
    float width = 0;
    float top = 0;
  };

  void Set(std::string_view text, const TextStyle& style, std::span<const TextRun> runs = {});

  Vec2 Size() const { return size_; }
  const std::vector<Line>& Lines() const { return lines_; }
  float LineHeight() const { return line_height_; }
  float FontSize() const { return font_size_; }        // smaller than the style's if the text had to shrink
  bool Complete() const { return complete_; }          // nothing was left out
  bool RightToLeft() const { return right_to_left_; }  // as the first paragraph reads

  // The character at a point. Precise: -1 beside the letters; otherwise the nearest one.
  int CharacterAt(Vec2 point, bool precise = false) const;
  // The place of a character, from the top to the bottom of its line; no width for markup and what was left
  // out. The place behind the last character is that of a cursor.
  Rect CharacterBox(int index) const;
  // Where a cursor before the character stands: at its right side if it is read from there.
  float CursorBefore(int index) const;

  // Appends the quads of all layers and letters, moved by `to`, with colours multiplied by `tint`. Letters
  // are painted for the size at which the screen shows them, so `to` should lead to where a unit is a unit.
  void AddQuads(Quads& quads, const Matrix& to = {}, Color tint = {}) const;
  // What the quads must be drawn with.
  Ref<Texture> GetTexture() const;
  // Grows when all letters have moved in their texture: then all quads of text must be made again.
  static uint32_t GlyphVersion();

 private:
  class Setter;
  class Painter;
  struct Glyph {
    Vec2 pen;
    uint32_t glyph = 0;  // in its face, or the symbol's index
    uint16_t face = 0;   // of the font
    uint16_t run = 0;
    bool wide = false;  // as wide as high, such as a Chinese character
  };
  struct Stroke {  // under or through the letters
    Rect area;
    uint16_t run = 0;
  };

  TextStyle style_;
  std::vector<TextRun> runs_;  // the first one begins at 0
  std::vector<Glyph> glyphs_;
  std::vector<Stroke> strokes_;
  std::vector<Line> lines_;
  std::vector<Rect> boxes_;  // of each character, with a negative width if it is read from the right
  Vec2 size_;
  float line_height_ = 0;
  float font_size_ = 0;
  bool complete_ = true;
  bool right_to_left_ = false;
};

}  // namespace game
