#pragma once

#include <vector>

#include "engine/draw/font.h"

namespace game {

// A text turned into glyphs, before it is broken into lines. Lengths are parts of the letter size.
class ShapedText {
 public:
  struct Character {
    char32_t code = 0;
    int place = 0;  // in the whole text, in UTF-16 units
    uint16_t run = 0;
    uint8_t level = 0;  // odd: reads from right to left
    float width = 0;
    int count = 0;  // of characters that its glyph stands for; 0 if the glyph belongs to one before
  };
  struct Glyph {
    uint32_t glyph = 0;
    uint16_t face = 0;
    int character = 0;
    float advance = 0;
    Vec2 offset;
  };
  // Neighbours with one face and one direction; their glyphs stand from left to right.
  struct Piece {
    int first = 0, end = 0;  // characters
    int first_glyph = 0, end_glyph = 0;
    uint8_t level = 0;
  };

  void Shape(const Font& font);

  std::vector<Character> characters;  // set before Shape()
  std::vector<Glyph> glyphs;
  std::vector<Piece> pieces;
  bool right_to_left = false;  // the first paragraph

 private:
  void FindLevels(int first, int end);
  void ShapeSymbols(const Font& font);
  void ShapeFaces(const Font& font, int first, int end);
  void ShapePiece(const Font::Face& face, uint16_t number, int first, int end);
  void ShareWidths(int first, int end);

  std::vector<uint32_t> codes_;
};

}  // namespace game
