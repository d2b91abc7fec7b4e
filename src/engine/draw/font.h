#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/asset.h"
#include "engine/base/shared.h"
#include "engine/draw/texture.h"

namespace game {

class FontFace;

// What text is set in: either faces of outline letters, tried in order for each piece of text, or pictures of
// letters.
class Font : public Asset {
 public:
  struct Face {
    Shared<FontFace> face;
    float scale = 1;  // some scripts look larger than others at one size
  };
  // A picture that stands for one or several characters, in pixels of the texture.
  struct Symbol {
    std::u16string text;
    Rect area;    // in the texture, y downwards
    Vec2 offset;  // from the pen to the picture's upper left corner, y downwards from the top of the line
    float advance = 0;
  };

  explicit Font(std::vector<Face> faces);
  // Letters `size` high in lines of `line_height`. The longest matching symbol wins.
  Font(Ref<Texture> texture, std::vector<Symbol> symbols, float size, float line_height);
  ~Font() override;

  // Bytes of a TrueType or OpenType file. A broken one is told once and draws boxes.
  static Shared<FontFace> ReadFace(std::string bytes, std::string_view name);

  bool IsBitmap() const { return faces_.empty(); }
  const std::vector<Face>& Faces() const { return faces_; }
  Ref<Texture> GetTexture() const { return texture_; }
  float BitmapSize() const { return size_; }
  float BitmapLineHeight() const { return line_height_; }
  // The symbol that `text` begins with, or none.
  const Symbol* FindSymbol(std::u16string_view text) const;

 private:
  std::vector<Face> faces_;
  Ref<Texture> texture_;
  std::vector<Symbol> symbols_;  // longest first
  float size_ = 0;
  float line_height_ = 0;
};

}  // namespace game
