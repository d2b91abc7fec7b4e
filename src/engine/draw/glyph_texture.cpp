/*
 * Paints letters with FreeType on the processor and packs them into one coverage texture, row
 * after row. Get looks a letter up by its look; a new one goes through Paint, perhaps Soften, then
 * Place, and is copied into coverage_. Nothing reaches the graphics card until Bind, which sends
 * the rows changed since the last time. Growing or starting anew drops the texture's name and
 * raises the version, since texture coordinates handed out earlier no longer hold.
 */
#include "engine/draw/glyph_texture.h"

#include <GLES3/gl3.h>

#include <cmath>
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

#include "engine/base/math.h"
#include "engine/draw/image.h"

namespace game {
namespace {

constexpr int kWidth = 2048;
constexpr int kFirstHeight = 512;
constexpr int kLargestHeight = 4096;
// Keeps linear filtering from mixing in the letter next door.
constexpr int kGap = 1;    // between neighbours
constexpr int kSolid = 4;  // the side of the covered spot

// FreeType counts in 64ths of a pixel: 1.5 becomes 96.
FT_Fixed To26Dot6(float pixels) { return std::lround(pixels * 64); }

}  // namespace

GlyphTexture& GlyphTexture::Common() {
  static auto& common = *new GlyphTexture();
  return common;
}

GlyphTexture::GlyphTexture() : Texture(0, 0) { StartAnew(kFirstHeight); }

// Empties the texture except for the covered spot in the corner, beside which the first row
// begins. The changed rows need no update, because without a name Bind sends everything.
void GlyphTexture::StartAnew(int height) {
  width_ = kWidth;
  height_ = height;
  coverage_.assign(static_cast<size_t>(width_) * static_cast<size_t>(height_), 0);
  for (int y = 0; y < kSolid; ++y) std::fill_n(coverage_.begin() + y * width_, kSolid, uint8_t(255));
  glyphs_.clear();
  row_x_ = kSolid + kGap;
  row_y_ = 0;
  row_height_ = kSolid + kGap;
  name_.Drop();
  ++version_;
}

// Upwards, so that the painted letters stay where they are.
void GlyphTexture::Grow() {
  height_ *= 2;
  // The width stays, so every old pixel keeps its index and the new rows are added at the end.
  // Only the vertical coordinates shrink: row 256 of 512 is 0.5, and of 1024 it is 0.25.
  coverage_.resize(coverage_.size() * 2);
  for (auto& [key, glyph] : glyphs_) {
    glyph.uv.y /= 2;
    glyph.uv.height /= 2;
  }
  name_.Drop();
  ++version_;
}

Vec2 GlyphTexture::Solid() const {
  return {kSolid / 2.0f / static_cast<float>(width_), kSolid / 2.0f / static_cast<float>(height_)};
}

// Fills a row from left to right and opens a new one above the tallest letter of the last. A
// failure for lack of height leaves the new row open, so the same call can succeed after Grow.
bool GlyphTexture::Place(int width, int height, int& x, int& y) {
  if (row_x_ + width > width_) {
    row_x_ = 0;
    row_y_ += row_height_;
    row_height_ = 0;
  }
  if (width > width_ || row_y_ + height > height_) return false;
  x = row_x_;
  y = row_y_;
  row_x_ += width + kGap;
  row_height_ = std::max(row_height_, height + kGap);
  return true;
}

GlyphTexture::Glyph GlyphTexture::Get(const Look& look) {
  // Sizes and offsets are compared in 64ths of a pixel, the step in which FreeType is given them,
  // so tiny float differences do not paint a letter twice. The face counts by id, not by address,
  // which a later face could get again.
  const auto part = [](float pixels) { return TruncTo<int32_t>(std::round(pixels * 64)); };
  const Key key = {look.face->id,   static_cast<int32_t>(look.glyph),
                   part(look.size), part(look.shift),
                   part(look.grow), part(look.blur)};
  const auto known = glyphs_.find(key);
  if (known != glyphs_.end()) return known->second;

  Paint(look);
  const Bitmap& bitmap = painted_;
  int x = 0;
  int y = 0;
  bool placed = Place(bitmap.width, bitmap.height, x, y);
  // The height goes from 512 over 1024 and 2048 to 4096 before anything is thrown away.
  while (!placed && height_ < kLargestHeight) {
    Grow();
    placed = Place(bitmap.width, bitmap.height, x, y);
  }
  if (!placed) {
    StartAnew(kLargestHeight);
    // A letter that does not fit even now is remembered as empty, so it is not painted again on
    // each request.
    if (!Place(bitmap.width, bitmap.height, x, y)) return glyphs_[key] = {};
  }
  for (int row = 0; row < bitmap.height; ++row) {
    std::copy_n(bitmap.rows.begin() + row * bitmap.width, bitmap.width,
                coverage_.begin() + static_cast<std::ptrdiff_t>(y + row) * width_ + x);
  }
  changed_from_ = std::min(changed_from_, y);
  changed_to_ = std::max(changed_to_, y + bitmap.height);

  // Taken only now, because placing the letter may have changed the height.
  const Vec2 all = {static_cast<float>(width_), static_cast<float>(height_)};
  Glyph glyph;
  glyph.corner = {static_cast<float>(bitmap.left), static_cast<float>(bitmap.bottom)};
  glyph.size = {static_cast<float>(bitmap.width), static_cast<float>(bitmap.height)};
  glyph.uv = {static_cast<float>(x) / all.x, static_cast<float>(y) / all.y, glyph.size.x / all.x,
              glyph.size.y / all.y};
  return glyphs_[key] = glyph;
}

void GlyphTexture::Paint(const Look& look) {
  Bitmap& bitmap = painted_;
  // The bitmap still holds the previous letter. Zero sizes make a glyph that fails to load come
  // out empty.
  bitmap.left = bitmap.bottom = bitmap.width = bitmap.height = 0;
  const FT_Face face = look.face->Outlines();
  // At 72 dots per inch a point is a pixel, so the size counts in pixels.
  FT_Set_Char_Size(face, 0, To26Dot6(look.size), 72, 72);
  FT_Glyph glyph = nullptr;
  if (FT_Load_Glyph(face, look.glyph, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT) ||
      FT_Get_Glyph(face->glyph, &glyph)) {
    return;
  }
  if (look.grow > 0) {
    // One stroker serves all faces, as they come from the same FreeType library.
    static const FT_Stroker stroker = [face] {
      FT_Stroker made = nullptr;
      FT_Stroker_New(face->glyph->library, &made);
      return made;
    }();
    FT_Stroker_Set(stroker, To26Dot6(look.grow), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    // Takes the outer border only, which gives a fatter filled letter rather than a hollow line.
    // The old glyph is freed and replaced.
    FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
  }
  FT_Vector shift = {To26Dot6(look.shift), 0};
  if (!FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, &shift, true)) {
    const auto* painted = reinterpret_cast<FT_BitmapGlyph>(glyph);
    const FT_Bitmap& from = painted->bitmap;
    bitmap.width = static_cast<int>(from.width);
    bitmap.height = static_cast<int>(from.rows);
    bitmap.left = painted->left;
    // FreeType gives the top edge above the base line: a top of 15 and a height of 20 put the
    // bottom at -5.
    bitmap.bottom = painted->top - bitmap.height;
    bitmap.rows.resize(static_cast<size_t>(from.width) * from.rows);
    for (int row = 0; row < bitmap.height; ++row) {
      // FreeType's rows start at the top and may be padded to the pitch, so they are copied
      // singly, the last one first.
      std::copy_n(from.buffer + (bitmap.height - 1 - row) * from.pitch, bitmap.width,
                  bitmap.rows.begin() + row * bitmap.width);
    }
  }
  FT_Done_Glyph(glyph);
  if (look.blur > 0) Soften(look.blur);
}

// Three passes of a moving average come close to the bell curve.
void GlyphTexture::Soften(float blur) {
  const int radius = std::max(1, static_cast<int>(std::lround(blur / 2)));
  // Each pass spreads the letter by one radius, so three need three times that as margin. A blur
  // of 4 gives radius 2 and a margin of 6 on each side.
  const int edge = 3 * radius;
  const Bitmap& bitmap = painted_;
  Bitmap& wide = softened_;
  wide.left = bitmap.left - edge;
  wide.bottom = bitmap.bottom - edge;
  wide.width = bitmap.width + 2 * edge;
  wide.height = bitmap.height + 2 * edge;
  wide.rows.assign(static_cast<size_t>(wide.width) * static_cast<size_t>(wide.height), 0);
  for (int row = 0; row < bitmap.height; ++row) {
    std::copy_n(bitmap.rows.begin() + row * bitmap.width, bitmap.width,
                wide.rows.begin() + (row + edge) * wide.width + edge);
  }
  // Averages one row or column in place with a running sum, reading from a copy because the
  // results overwrite the source. Beyond the ends counts as 0. With radius 1, the values 0 0 90 0
  // 0 become 0 30 30 30 0.
  const auto average = [&](int start, int step, int count) {
    line_.resize(static_cast<size_t>(count));
    for (int i = 0; i < count; ++i)
      line_[static_cast<size_t>(i)] = wide.rows[static_cast<size_t>(start + i * step)];
    int sum = 0;
    for (int i = -radius; i < count; ++i) {
      if (i + radius < count) sum += line_[static_cast<size_t>(i + radius)];
      if (i - radius - 1 >= 0) sum -= line_[static_cast<size_t>(i - radius - 1)];
      if (i >= 0)
        wide.rows[static_cast<size_t>(start + i * step)] = static_cast<uint8_t>(sum / (2 * radius + 1));
    }
  };
  for (int pass = 0; pass < 3; ++pass) {
    for (int row = 0; row < wide.height; ++row) average(row * wide.width, 1, wide.width);
    for (int column = 0; column < wide.width; ++column) average(column, wide.width, wide.height);
  }
  // The result becomes the painted letter, and both buffers keep their memory for the next one.
  std::swap(painted_, softened_);
}

Image GlyphTexture::Read() const {
  Image image(width_, height_);
  for (size_t i = 0; i < coverage_.size(); ++i) {
    // White multiplied by its alpha has the same value in all four channels.
    image.pixels[i] = {coverage_[i], coverage_[i], coverage_[i], coverage_[i]};
  }
  return image;
}

void GlyphTexture::Bind() {
  if (name_.Get()) {
    glBindTexture(GL_TEXTURE_2D, name_.Get());
  } else {
    glBindTexture(GL_TEXTURE_2D, name_.Make());
    // This storage cannot be resized, which is why Grow drops the name and a new texture is made
    // here at the current height.
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_R8, width_, height_);
    // Reads as white multiplied by the coverage.
    for (const GLenum part : {GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A}) {
      glTexParameteri(GL_TEXTURE_2D, part, GL_RED);
    }
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    changed_from_ = 0;
    changed_to_ = height_;
  }
  if (changed_from_ < changed_to_) {
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, changed_from_, width_, changed_to_ - changed_from_, GL_RED,
                    GL_UNSIGNED_BYTE, coverage_.data() + static_cast<std::ptrdiff_t>(changed_from_) * width_);
  }
  // An empty range: the next letter's min and max replace both ends.
  changed_from_ = height_;
  changed_to_ = 0;
}

}  // namespace game
