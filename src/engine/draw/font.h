#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/asset.h"
#include "engine/base/math.h"
#include "engine/base/shared.h"

namespace game {

class FontFace;
class Texture;

// What text is set in: either faces with outline letters, tried in order for each piece of text, or images
// of letters.
class Font : public Asset {
 public:
  struct Face {
    Shared<FontFace> face;
    float scale = 1;  // some scripts look larger than others at one size
  };
  // An image that stands for one or several characters, or without text for all that have none. Lengths are
  // pixels of the texture.
  struct Symbol {
    std::u32string text;
    Rect area;    // in the texture, from its upper left corner
    Vec2 offset;  // from the pen at the top of the line to the image's upper left corner, downwards
    float advance = 0;
  };
  using ReadFile = std::function<std::string(std::string_view name)>;
  using ReadFace = std::function<Face()>;

  explicit Font(std::vector<Face> faces, std::vector<ReadFace> rare = {});
  // Letters that look `size` high, in lines of `line_height`. The longest matching symbol wins.
  Font(Ref<Texture> texture, std::vector<Symbol> symbols, float size, float line_height);
  ~Font() override;

  // Outline letters are described as
  //   {"faces": ["Calistoga-Regular.ttf", {"file": "NotoSerifSC-Black.ttf", "scale": 0.94}],
  //    "rare": ["NotoSansThai-Medium.ttf"], "bold": "other.font"}
  // where the rare faces are read once a letter needs them, and images of letters, whose texture is given, as
  //   {"size": 40, "lineHeight": 48, "symbols": {"1": {"rect": [0, 0, 30, 40], "offset": [1, 4],
  //                                                    "advance": 28}, "crit": {...}}}
  // Whatever is wrong is logged once, with its place; missing letters are drawn as boxes.
  static std::unique_ptr<Font> Read(std::string_view json, std::string_view name, const ReadFile& read,
                                    Ref<Texture> texture = {});

  Ref<Font> bold;  // what bold text is set in; null: this font

  bool IsBitmap() const { return faces_.empty(); }
  const std::vector<Face>& Faces() const { return faces_; }
  void ReadRareFace() const;  // the next one, if any is left
  Ref<Texture> GetTexture() const { return texture_; }
  float Size() const { return size_; }
  float LineHeight() const { return line_height_; }
  const std::vector<Symbol>& Symbols() const { return symbols_; }  // longest first

 private:
  mutable std::vector<Face> faces_;
  Ref<Texture> texture_;
  std::vector<Symbol> symbols_;
  float size_ = 0;
  float line_height_ = 0;
  mutable std::vector<ReadFace> rare_;  // that no letter has needed yet
};

}  // namespace game
