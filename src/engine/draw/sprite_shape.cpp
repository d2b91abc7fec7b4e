#include "engine/draw/sprite_shape.h"

#include <array>

namespace game {
namespace {

constexpr int kMaxTiles = 64;  // along one side; a box that wants more shows larger ones

// Places points of a sprite: `part` goes from 0, 0 at the lower left of the drawn area to 1, 1.
class Pen {
 public:
  Pen(Quads& quads, const SpriteShape& shape, const Matrix& to, Rect area)
      : quads_(quads), shape_(shape), to_(to), area_(area), same_colour_(shape.top == shape.bottom) {
    colour_ = shape.top;
  }

  void Point(Vec2 part, Vec2 uv) {
    Vertex vertex;
    vertex.position = to_.Point({area_.x + part.x * area_.width, area_.y + part.y * area_.height, 0});
    vertex.uv = uv;
    vertex.color = same_colour_ ? colour_ : Rgba(Lerp(shape_.bottom, shape_.top, part.y));
    vertex.grey = shape_.grey ? 255 : 0;
    quads_.push_back(vertex);
  }
  // Both by their lower left and upper right corners, so that neighbours share their edge exactly.
  void Quad(Vec2 low, Vec2 high, Vec2 uv_low, Vec2 uv_high) {
    Point(low, uv_low);
    Point({low.x, high.y}, {uv_low.x, uv_high.y});
    Point(high, uv_high);
    Point({high.x, low.y}, {uv_high.x, uv_low.y});
  }

 private:
  Quads& quads_;
  const SpriteShape& shape_;
  const Matrix& to_;
  Rect area_;
  bool same_colour_;
  Rgba colour_;
};

// The cuts of one axis: where the two borders end, on the box and in the sprite, from 0 to 1.
struct Cuts {
  std::array<float, 4> part;
  std::array<std::array<float, 2>, 3> uv;
};

Cuts Cut(float low, float high, float picture, float drawn) {
  // Borders that do not fit shrink together.
  const float fit = std::min(1.0f, drawn / std::max(low + high, 1e-6f));
  // Less room shows less of the middle: squeezed, it would be read from mip levels in which neighbours mix.
  const float whole = picture - low - high;
  const float middle = low + high > 0 ? std::clamp(drawn - low - high, 0.0f, std::max(whole, 0.0f)) : whole;
  return {{0, low * fit / drawn, 1 - high * fit / drawn, 1},
          {{{0, low / picture}, {low / picture, (low + middle) / picture}, {1 - high / picture, 1}}}};
}

Vec2 Within(const Rect& uv, float x, float y) { return {uv.x + uv.width * x, uv.y + uv.height * y}; }

void Slice(Pen& pen, const AtlasSprite& sprite, const SpriteShape& shape, Rect area, const Rect& uv) {
  Border border = sprite.border;
  if (shape.flip == Flip::Horizontally || shape.flip == Flip::Both) std::swap(border.left, border.right);
  if (shape.flip == Flip::Vertically || shape.flip == Flip::Both) std::swap(border.bottom, border.top);
  const Cuts x = Cut(border.left, border.right, sprite.size.x, area.width);
  const Cuts y = Cut(border.bottom, border.top, sprite.size.y, area.height);
  for (size_t row = 0; row < 3; ++row) {
    for (size_t column = 0; column < 3; ++column) {
      if (row == 1 && column == 1 && !shape.fill_centre) continue;
      const Vec2 low = {x.part[column], y.part[row]};
      const Vec2 high = {x.part[column + 1], y.part[row + 1]};
      if (low.x >= high.x || low.y >= high.y) continue;
      const auto [left, right] = x.uv[column];
      const auto [bottom, top] = y.uv[row];
      pen.Quad(low, high, Within(uv, left, bottom), Within(uv, right, top));
    }
  }
}

void Tile(Pen& pen, const AtlasSprite& sprite, Rect area, const Rect& uv) {
  // A sprite that repeats one way only fills the other.
  const bool both = sprite.tile_x == sprite.tile_y;
  const Vec2 times = {both || sprite.tile_x ? area.width / sprite.size.x : 1,
                      both || sprite.tile_y ? area.height / sprite.size.y : 1};
  if (sprite.tile_x || sprite.tile_y) {  // its texture repeats by itself
    pen.Quad({0, 0}, {1, 1}, {uv.x, uv.y}, Within(uv, times.x, times.y));
    return;
  }
  const Vec2 step = {std::max(1 / times.x, 1.0f / kMaxTiles), std::max(1 / times.y, 1.0f / kMaxTiles)};
  for (int row = 0; step.y * static_cast<float>(row) < 0.9999f; ++row) {
    for (int column = 0; step.x * static_cast<float>(column) < 0.9999f; ++column) {
      const Vec2 low = {step.x * static_cast<float>(column), step.y * static_cast<float>(row)};
      const Vec2 high = {std::min(1.0f, step.x * static_cast<float>(column + 1)),
                         std::min(1.0f, step.y * static_cast<float>(row + 1))};
      pen.Quad(low, high, {uv.x, uv.y}, Within(uv, (high.x - low.x) / step.x, (high.y - low.y) / step.y));
    }
  }
}

// A hand turns clockwise about a centre and uncovers the sprite behind it.
struct Dial {
  Vec2 centre;
  float from, to;  // degrees from the top
};

// What is uncovered is drawn as triangles between the centre and the sprite's edge, with a stop at each
// corner.
void Turn(Pen& pen, const Dial& dial, float fill, bool invert, const Rect& uv) {
  const float end = dial.from + (dial.to - dial.from) * fill;
  const auto edge = [&](float degrees) {
    const Vec2 way = {std::sin(degrees * kDegrees), std::cos(degrees * kDegrees)};
    const auto reach = [](float way, float from) {
      return std::abs(way) < 1e-6f ? 1e6f : (way > 0 ? 1 - from : from) / std::abs(way);
    };
    return dial.centre + way * std::min(reach(way.x, dial.centre.x), reach(way.y, dial.centre.y));
  };
  const auto point = [&](Vec2 part) {
    if (invert) part.x = 1 - part.x;
    pen.Point(part, {uv.x + uv.width * part.x, uv.y + uv.height * part.y});
  };
  std::array<float, 6> stops;
  stops.fill(end);
  stops[0] = dial.from;
  size_t count = 1;
  for (const Vec2 corner : {Vec2{0, 0}, Vec2{0, 1}, Vec2{1, 0}, Vec2{1, 1}}) {
    const Vec2 way = corner - dial.centre;
    if (way.Length() == 0) continue;
    float degrees = std::atan2(way.x, way.y) / kDegrees;
    if (degrees < dial.from) degrees += 360;
    if (degrees > dial.from && degrees < end) stops[count++] = degrees;
  }
  std::sort(stops.begin(), stops.end());
  for (size_t i = 1; i <= count; ++i) {
    point(dial.centre);
    point(edge(stops[i - 1]));
    point(edge(stops[i]));
    point(edge(stops[i]));
  }
}

void Fill(Pen& pen, const SpriteShape& shape, const Rect& uv) {
  const float fill = std::clamp(shape.fill, 0.0f, 1.0f);
  if (fill == 0) return;
  const float start = shape.invert ? 1 - fill : 0;
  switch (shape.direction) {
    case FillDirection::Horizontal:
      pen.Quad({start, 0}, {start + fill, 1}, Within(uv, start, 0), Within(uv, start + fill, 1));
      break;
    case FillDirection::Vertical:
      pen.Quad({0, start}, {1, start + fill}, Within(uv, 0, start), Within(uv, 1, start + fill));
      break;
    case FillDirection::Radial90: Turn(pen, {{0, 0}, 0, 90}, fill, shape.invert, uv); break;
    case FillDirection::Radial180: Turn(pen, {{0.5f, 0}, -90, 90}, fill, shape.invert, uv); break;
    case FillDirection::Radial360: Turn(pen, {{0.5f, 0.5f}, 0, 360}, fill, shape.invert, uv); break;
  }
}

}  // namespace

Vec2 MarginAround(const AtlasSprite& sprite, Vec2 box) {
  const Vec2 margin = {sprite.margin, sprite.margin};
  const Vec2 natural = sprite.size - margin * 2;
  if (const Border& border = sprite.border; !border.Empty()) {
    // Borders that do not fit shrink with the margin that they contain.
    const auto around = [&](float borders, float length) {
      const float seen = borders - 2 * sprite.margin;
      return seen > length ? sprite.margin * length / seen : sprite.margin;
    };
    return {around(border.left + border.right, box.x), around(border.bottom + border.top, box.y)};
  }
  if (sprite.margin == 0 || natural.x <= 0 || natural.y <= 0) return margin;
  return {margin.x * box.x / natural.x, margin.y * box.y / natural.y};
}

void AddSprite(Quads& quads, const AtlasSprite& sprite, const SpriteShape& shape, const Matrix& to) {
  const Vec2 margin = MarginAround(sprite, shape.box.Size());
  const Rect area = {shape.box.x - margin.x, shape.box.y - margin.y, shape.box.width + 2 * margin.x,
                     shape.box.height + 2 * margin.y};
  if (area.width <= 0 || area.height <= 0) return;
  Rect uv = sprite.uv;
  if (shape.flip == Flip::Horizontally || shape.flip == Flip::Both)
    uv = {uv.Right(), uv.y, -uv.width, uv.height};
  if (shape.flip == Flip::Vertically || shape.flip == Flip::Both) uv = {uv.x, uv.Top(), uv.width, -uv.height};

  Pen pen(quads, shape, to, area);
  switch (shape.type) {
    case SpriteType::Simple: pen.Quad({0, 0}, {1, 1}, Within(uv, 0, 0), Within(uv, 1, 1)); break;
    case SpriteType::Sliced: Slice(pen, sprite, shape, area, uv); break;
    case SpriteType::Tiled: Tile(pen, sprite, area, uv); break;
    case SpriteType::Filled: Fill(pen, shape, uv); break;
  }
}

}  // namespace game
