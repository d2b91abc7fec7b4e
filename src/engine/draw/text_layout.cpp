#include "engine/draw/text_layout.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/font_face.h"
#include "engine/draw/glyph_texture.h"
#include "engine/draw/line_break.h"
#include "engine/draw/screen.h"
#include "engine/draw/shaped_text.h"
#include "engine/text.h"

namespace game {
namespace {

constexpr float kSmallestSize = 6;  // text does not shrink below
constexpr float kEnough = 0.01f;    // lengths this close are equal

// The measures of a font for one size of letters.
struct Measures {
  float ascent = 0;
  float line_height = 0;
  float underline = 0;
  float thickness = 0;
};

Measures Measure(const Font& font, const TextStyle& style, float size) {
  Measures measures;
  if (font.IsBitmap()) {
    measures = {0, font.LineHeight() / font.Size() * size, 0, size / 16};
  } else {
    const FontFace& face = *font.Faces()[0].face;
    measures = {face.ascent * size, face.line_height * size, face.underline * size, face.thickness * size};
  }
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

  void Run() {
    float size = style_.size;
    while (!Break(size) && style_.overflow == TextOverflow::Shrink && size > kSmallestSize) {
      size = std::max(kSmallestSize, size - 1);
    }
    out_.font_size_ = size;
    measures_ = Measure(font_, style_, size);
    out_.line_height_ = measures_.line_height;
    float widest = 0;
    for (const Range& line : lines_) widest = std::max(widest, line.width);
    out_.size_ = {widest, TopOf(lines_.size()) - (lines_.empty() ? 0 : style_.spacing.y)};
    aligned_width_ =
        style_.overflow == TextOverflow::ResizeFreely || style_.box.x <= 0 ? widest : style_.box.x;
    for (const Range& line : lines_) PlaceLine(line);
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

  // Whether all fits, without a word being cut.
  bool Break(float size) {
    lines_.clear();
    measures_ = Measure(font_, style_, size);
    const bool boxed = style_.overflow == TextOverflow::Clamp || style_.overflow == TextOverflow::Shrink;
    size_t most = style_.max_lines > 0 ? static_cast<size_t>(style_.max_lines) : SIZE_MAX;
    if (boxed && style_.box.y > 0) {
      const float height = measures_.line_height + style_.spacing.y;
      const float lines = (style_.box.y + style_.spacing.y + kEnough) / height;
      most = std::min(most, std::max(size_t(1), TruncTo<size_t>(lines)));
    }
    const bool wraps = style_.overflow != TextOverflow::ResizeFreely && style_.box.x > 0 &&
                       !(style_.overflow == TextOverflow::Shrink && most == 1);
    const float limit = wraps ? style_.box.x + kEnough : std::numeric_limits<float>::max();
    bool fits = true;
    out_.complete_ = true;
    for (int at = 0; at < count_ || (at == count_ && count_ > 0 && Code(count_ - 1) == '\n');) {
      if (lines_.size() == most) {
        out_.complete_ = false;
        return false;
      }
      bool cut = false;
      at = BreakLine(at, size, limit, cut);
      fits = fits && !cut;
    }
    if (boxed && style_.box.x > 0) {
      fits = fits && std::all_of(lines_.begin(), lines_.end(),
                                 [this](const Range& line) { return line.width <= style_.box.x + kEnough; });
    }
    return fits;
  }

  // Adds the line that begins at `first` and answers where the next one begins.
  int BreakLine(int first, float size, float limit, bool& cut) {
    float width = 0;
    int next = -1;  // the last place where the line may end
    int at = first;
    for (; at < count_ && Code(at) != '\n'; ++at) {
      if (at > first && CanBreakBetween(Code(at - 1), Code(at))) next = at;
      width += Width(at, size);
      if (width - style_.spacing.x > limit && !IsBlank(Code(at)) && at > first) {
        cut = next < 0;
        AddLine(first, cut ? at : next, size, false);
        return cut ? at : next;
      }
    }
    AddLine(first, at, size, true);
    return at + 1;
  }

  void AddLine(int first, int end, float size, bool ends_paragraph) {
    while (end > first && IsBlank(Code(end - 1))) --end;
    float width = 0;
    for (int i = first; i < end; ++i) width += Width(i, size);
    lines_.push_back({first, end, std::max(0.0f, width - style_.spacing.x), ends_paragraph});
  }

  void PlaceLine(const Range& line) {
    const float top = -TopOf(out_.lines_.size());
    const float room = aligned_width_ - line.width;
    float x = 0;
    float stretch = 0;  // added to each blank
    if (style_.align == TextAlign::Center) x = room / 2;
    if (style_.align == TextAlign::Right) x = room;
    if (style_.align == TextAlign::Justified && !line.ends_paragraph) {
      int blanks = 0;
      for (int i = line.first; i < line.end; ++i) blanks += IsBlank(Code(i));
      if (blanks > 0) stretch = room / static_cast<float>(blanks);
    }
    const auto place = [this](int character) {
      return character < count_ ? text_.characters[static_cast<size_t>(character)].place
                                : static_cast<int>(out_.boxes_.size()) - 1;
    };
    out_.lines_.push_back({place(line.first), place(line.end), x, line.width, top});
    PlaceBox(place(line.end), {x + line.width, top - measures_.line_height, 0, measures_.line_height});
    OrderPieces(line);
    for (const ShapedText::Piece& piece : order_) x = PlacePiece(piece, line, x, top, stretch);
  }

  // The pieces of the line as they stand from left to right.
  void OrderPieces(const Range& line) {
    order_.clear();
    uint8_t highest = 0;
    for (const ShapedText::Piece& piece : text_.pieces) {
      if (piece.end <= line.first || piece.first >= line.end) continue;
      order_.push_back(piece);
      highest = std::max(highest, piece.level);
    }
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
    for (int i = piece.first_glyph; i < piece.end_glyph; ++i) {
      const ShapedText::Glyph& glyph = text_.glyphs[static_cast<size_t>(i)];
      if (glyph.character < line.first || glyph.character >= line.end) continue;
      const auto& character = text_.characters[static_cast<size_t>(glyph.character)];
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
    const int count = text_.characters[static_cast<size_t>(character)].count;
    return (IsBlank(Code(character)) ? stretch : 0) + style_.spacing.x * static_cast<float>(count);
  }

  void PlaceBoxes(const ShapedText::Piece& piece, const Range& line, int first, float x, float top,
                  float stretch) {
    const int end = std::min(first + text_.characters[static_cast<size_t>(first)].count, line.end);
    for (int n = 0; n < end - first; ++n) {
      const int i = piece.level % 2 ? end - 1 - n : first + n;
      const auto& character = text_.characters[static_cast<size_t>(i)];
      const float width = Width(i, out_.font_size_) + (IsBlank(character.code) ? stretch : 0);
      const Rect box = {x, top - measures_.line_height, width, measures_.line_height};
      PlaceBox(character.place, box);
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
  float aligned_width_ = 0;
  static inline std::vector<Range> lines_;
  static inline std::vector<ShapedText::Piece> order_;
};

void TextLayout::Set(std::string_view text, const TextStyle& style, std::span<const TextRun> runs) {
  static ShapedText shaped;  // keeps its memory for the next text
  style_ = style;
  runs_.assign(runs.begin(), runs.end());
  if (runs_.empty() || runs_[0].start > 0) runs_.insert(runs_.begin(), TextRun());
  glyphs_.clear();
  strokes_.clear();
  lines_.clear();
  size_ = {};
  complete_ = true;

  shaped.characters.clear();
  int place = 0;
  size_t run = 0;
  while (!text.empty()) {
    while (run + 1 < runs_.size() && runs_[run + 1].start <= place) ++run;
    const char32_t code = NextCharacter(text);
    if (!runs_[run].hidden && code != '\r') {
      shaped.characters.push_back({code, place, static_cast<uint16_t>(run), 0, 0});
    }
    place += code > 0xFFFF ? 2 : 1;
  }
  boxes_.assign(static_cast<size_t>(place) + 1, Rect());
  const Font* font = style.font.Get();
  if (!font) return;
  shaped.Shape(*font);
  right_to_left_ = !shaped.characters.empty() && shaped.characters[0].level % 2;
  Setter(*this, *font, shaped).Run();
}

int TextLayout::CharacterAt(Vec2 point, bool precise) const {
  if (lines_.empty()) return -1;
  const auto below = [&](const Line& line) { return point.y > line.top - line_height_; };
  auto line = std::find_if(lines_.begin(), lines_.end(), below);
  if (line == lines_.end()) --line;
  int nearest = -1;
  float least = std::numeric_limits<float>::max();
  for (int i = line->start; i < line->end; ++i) {
    const Rect& box = boxes_[static_cast<size_t>(i)];
    if (box.width <= 0) continue;
    if (box.Contains(point)) return i;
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
  return boxes_[static_cast<size_t>(index)];
}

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
    if (layout_.strokes_.empty() || font_.IsBitmap()) return;
    const Vec2 solid = GlyphTexture::Common().Solid();
    for (const Stroke& stroke : layout_.strokes_) {
      SetColours(layer, stroke.run);
      Rect area = stroke.area;
      if (layer) {
        area = {area.x + layer->offset.x - layer->grow, area.y + layer->offset.y - layer->grow,
                area.width + 2 * layer->grow, area.height + 2 * layer->grow};
      }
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
    Quad({glyph.pen.x + symbol.offset.x * scale + moved.x,
          glyph.pen.y - (symbol.offset.y + area.height) * scale + moved.y, area.width * scale,
          area.height * scale},
         {area.x / all.x, 1 - area.Top() / all.y, area.width / all.x, area.height / all.y});
  }

  void SetColours(const TextLayer* layer, uint16_t run) {
    const Color own = layout_.runs_[run].color;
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
  float per_unit_ = 1;
  uint8_t on_pixel_ = 0;
  Color top_;
  Color bottom_;
};

void TextLayout::AddQuads(Quads& quads, const Matrix& to, Color tint) const {
  const Font* font = style_.font.Get();
  if (!font) return;
  const size_t before = quads.size();
  // If the texture started anew on the way, the first letters have moved.
  uint32_t version = 0;
  for (int attempt = 0; attempt < 4 && version != GlyphVersion(); ++attempt) {
    version = GlyphVersion();
    quads.resize(before);
    Painter(*this, *font, quads, to, tint).Run();
  }
}

}  // namespace game
