/*
 * Turns a laid-out text into coloured quads and names the texture they must be drawn with.
 * AddQuads() runs a short-lived Painter, which adds the layers from the lowest up and the letters
 * last, so that these cover their shadows. Places are rounded in pixels of the painted size,
 * turned back into the layout's units and moved by the matrix at the end. Bitmap fonts use their
 * own texture, while other letters share one whose version tells whether earlier quads still fit.
 */
#include <cmath>

#include "engine/draw/font_face.h"
#include "engine/draw/glyph_texture.h"
#include "engine/draw/screen.h"
#include "engine/draw/text_layout.h"

namespace game {

Ref<Texture> TextLayout::GetTexture() const {
  const Font* font = style_.font.Get();
  return font && font->IsBitmap() ? font->GetTexture() : &GlyphTexture::Common();
}

uint32_t TextLayout::GlyphVersion() { return GlyphTexture::Common().Version(); }

// Turns the placed glyphs into quads.
class TextLayout::Painter {
 public:
  Painter(const TextLayout& layout, const Font& font, Quads& quads, const Matrix& to, Color tint)
      : layout_(layout), font_(font), quads_(quads), to_(to), tint_(tint) {
    // While something grows or shrinks, its letters are not painted anew for every size.
    const float scale = to.Vector({0, 1, 0}).Length();
    // Steps are tenths below 2 and halves from there: 1.04 is painted at 1.0, and 2.3 at 2.5. The
    // matrix still applies the exact scale, so the finished picture is stretched slightly between
    // steps.
    const float painted = scale < 2 ? std::max(0.1f, std::round(scale * 10) / 10) : std::round(scale * 2) / 2;
    per_unit_ = MainScreen().PixelsPerUnit() * painted;
    const bool upright = to.m[1] == 0 && to.m[4] == 0 && to.m[0] > 0 && to.m[0] == to.m[5];
    on_pixel_ = upright && !font.IsBitmap() && std::abs(scale - painted) < 0.001f ? 255 : 0;
  }

  void Run() {
    for (const TextLayer& layer : layout_.style_.layers) {
      if (layer.color.a > 0) Layer(&layer);
    }
    Layer(nullptr);
  }

 private:
  void Layer(const TextLayer* layer) {
    for (const Glyph& glyph : layout_.glyphs_) {
      SetColours(layer, glyph.run);
      font_.IsBitmap() ? Symbol(layer, glyph) : Letter(layer, glyph);
    }
    // Strokes take their colour from a solid spot in the common glyph texture, which is not bound
    // when a bitmap font is drawn.
    if (layout_.strokes_.empty() || font_.IsBitmap()) return;
    const Vec2 solid = GlyphTexture::Common().Solid();
    for (const Stroke& stroke : layout_.strokes_) {
      SetColours(layer, stroke.run);
      Rect area = stroke.area;
      if (layer) {
        area = {area.x + layer->offset.x - layer->grow, area.y + layer->offset.y - layer->grow,
                area.width + 2 * layer->grow, area.height + 2 * layer->grow};
      }
      // At least one pixel, or a thin line would vanish: at 2 pixels per unit, a height of 0.2
      // becomes 1 pixel, which is 0.5 units.
      const float thick = std::max(1.0f, std::round(area.height * per_unit_)) / per_unit_;
      Quad({area.x, area.y, area.width, thick}, {solid.x, solid.y, 0, 0});
    }
  }

  void Letter(const TextLayer* layer, const Glyph& glyph) {
    const Font::Face& face = font_.Faces()[glyph.face];
    GlyphTexture::Look look = {face.face.Get(), glyph.glyph, layout_.font_size_ * face.scale * per_unit_};
    Vec2 pen = glyph.pen * per_unit_;
    if (layer) {
      pen += layer->offset * per_unit_;
      look.grow = layer->grow * per_unit_;
      look.blur = layer->blur * per_unit_;
    }
    // Small letters keep their distances to a quarter of a pixel.
    const float steps = glyph.wide || look.size > 48 ? 1 : 4;
    // A pen at 10.3 goes to 10.25: the picture is painted with a shift of 0.25 and placed at 10.
    // With one step it goes to 10, without a shift.
    const float x = std::round(pen.x * steps) / steps;
    look.shift = x - std::floor(x);
    const GlyphTexture::Glyph picture = GlyphTexture::Common().Get(look);
    if (picture.size.x <= 0) return;
    const Vec2 corner = Vec2{std::floor(x), std::round(pen.y)} + picture.corner;
    Quad({corner.x / per_unit_, corner.y / per_unit_, picture.size.x / per_unit_, picture.size.y / per_unit_},
         picture.uv);
  }

  void Symbol(const TextLayer* layer, const Glyph& glyph) {
    const Font::Symbol& symbol = font_.Symbols()[glyph.glyph];
    const Texture* texture = font_.GetTexture().Get();
    if (!texture) return;
    const float scale = layout_.font_size_ / font_.Size();
    const Vec2 all = {static_cast<float>(texture->Width()), static_cast<float>(texture->Height())};
    const Rect& area = symbol.area;
    const Vec2 moved = layer ? layer->offset : Vec2();
    // Symbol areas count from the top of the image, texture points from the bottom. In an image
    // 128 high, an area at 32 with height 16 starts at 1 - 48 / 128 = 0.625.
    Quad({glyph.pen.x + symbol.offset.x * scale + moved.x,
          glyph.pen.y - (symbol.offset.y + area.height) * scale + moved.y, area.width * scale,
          area.height * scale},
         {area.x / all.x, 1 - area.Top() / all.y, area.width / all.x, area.height / all.y});
  }

  void SetColours(const TextLayer* layer, uint16_t run) {
    const Color own = layout_.runs_[run].color;
    // A layer keeps its own hue whatever the run's colour is, but fades along with the run and the
    // tint.
    top_ =
        layer ? layer->color.WithAlpha(layer->color.a * own.a * tint_.a) : layout_.style_.top * own * tint_;
    bottom_ = layer ? top_ : layout_.style_.bottom * own * tint_;
  }

  void Quad(const Rect& place, const Rect& uv) {
    const Rgba top = top_;
    const Rgba bottom = bottom_;
    const auto corner = [&](float x, float y, float u, float v, Rgba color) {
      Vertex vertex;
      vertex.position = to_.Point({x, y, 0});
      vertex.uv = {u, v};
      vertex.color = color;
      vertex.on_pixel = on_pixel_;
      quads_.push_back(vertex);
    };
    corner(place.x, place.y, uv.x, uv.y, bottom);
    corner(place.x, place.Top(), uv.x, uv.Top(), top);
    corner(place.Right(), place.Top(), uv.Right(), uv.Top(), top);
    corner(place.Right(), place.y, uv.Right(), uv.y, bottom);
  }

  const TextLayout& layout_;
  const Font& font_;
  Quads& quads_;
  const Matrix& to_;
  Color tint_;
  float per_unit_ = 1;    // pixels
  uint8_t on_pixel_ = 0;  // as in Vertex
  Color top_;
  Color bottom_;
};

void TextLayout::AddQuads(Quads& quads, const Matrix& to, Color tint) const {
  const Font* font = style_.font.Get();
  if (!font) return;
  const size_t before = quads.size();
  // If the texture started anew on the way, the first letters have moved.
  uint32_t version = 0;
  // Painting may itself raise the version, from 3 to 4 for example. Then the quads added here, and
  // only those, are dropped and made again, until a pass leaves the version alone or four are
  // done.
  for (int attempt = 0; attempt < 4 && version != GlyphVersion(); ++attempt) {
    version = GlyphVersion();
    quads.resize(before);
    Painter(*this, *font, quads, to, tint).Run();
  }
}

}  // namespace game
