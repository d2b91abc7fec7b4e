#pragma once

#include <array>
#include <map>
#include <memory_resource>
#include <vector>

#include "engine/base/math.h"
#include "engine/draw/font_face.h"
#include "engine/draw/texture.h"

namespace game {

// Letters painted at the size of the screen's pixels, all in one texture. When it is full it grows, at last
// it starts anew, and who keeps quads of text must make them again.
class GlyphTexture : public Texture {
 public:
  // How a letter is painted, in pixels.
  struct Look {
    const FontFace* face;
    uint32_t glyph;
    float size;
    float shift = 0;  // to the right, a part of a pixel
    float grow = 0;
    float blur = 0;
  };
  struct Glyph {
    Rect uv;      // empty for a letter without image
    Vec2 corner;  // the lower left one, in pixels from the pen
    Vec2 size;    // in pixels
  };

  static GlyphTexture& Common();

  Glyph Get(const Look& look);
  // The middle of a fully covered spot, for lines.
  Vec2 Solid() const;
  uint32_t Version() const { return version_; }

  Image Read() const override;
  void Bind() override;

 private:
  using Key = std::array<int32_t, 6>;

  GlyphTexture();
  struct Bitmap {
    int left = 0, bottom = 0, width = 0, height = 0;
    std::vector<uint8_t> rows;  // lowest first
  };
  void Paint(const Look& look);
  void Soften(float blur);
  void StartAnew(int height);
  void Grow();
  bool Place(int width, int height, int& x, int& y);

  std::vector<uint8_t> coverage_;
  std::pmr::unsynchronized_pool_resource room_;
  std::pmr::map<Key, Glyph> glyphs_{&room_};
  // The letter that was painted last. The room stays, so that a new one, as each second of a clock may bring,
  // needs none.
  Bitmap painted_, softened_;
  std::vector<uint8_t> line_;
  int row_x_ = 0, row_y_ = 0, row_height_ = 0;
  int changed_from_ = 0, changed_to_ = 0;  // rows to send
  uint32_t version_ = 1;
};

}  // namespace game
