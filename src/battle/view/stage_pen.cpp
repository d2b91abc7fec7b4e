/*
 * Turns named sprites into textured quads for one frame. The drawing methods look their sprite up
 * in `art`, return at once when there is none, and append their corners to the batch that
 * `QuadsOf` gets from the painter. Points of the scene pass through `table.ToStage` first, while
 * `Fill`, `Polygon` and `Line` use their stage units as given.
 */
#include "battle/view/stage_pen.h"

#include "engine/draw/painter.h"
#include "engine/draw/sprite_shape.h"

namespace game::battle {
namespace {

// The stage is flat, so what lies on the ground is cut into cells that each follow the perspective.
constexpr float kGroundCell = 60;
// The corners go around the quad, as those of `LayRibbon` and `Line` do; in another order its
// edges would cross.
constexpr Vec2 kQuadCorners[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};

}  // namespace

// The rows are the images of the three axes and then the translation, so a point is scaled, turned
// and moved in that order. With scale 2 and angle 90, (1, 0) lands at `at` + (0, 2).
Matrix StagePose(Vec2 at, Vec2 scale, float angle) {
  const float c = std::cos(angle * kDegrees), s = std::sin(angle * kDegrees);
  return {{c * scale.x, s * scale.x, 0, 0, -s * scale.y, c * scale.y, 0, 0, 0, 0, 1, 0, at.x, at.y, 0, 1}};
}

void AddPivoted(Quads& quads, const AtlasSprite& sprite, const Matrix& to, Color color) {
  SpriteShape shape;
  // The margin is cut off on each side and the pivot moved to the origin: size 100 by 100, margin
  // 10 and pivot (50, 0) give a box at (-40, 10) of 80 by 80.
  shape.box = {sprite.margin - sprite.pivot.x, sprite.margin - sprite.pivot.y,
               sprite.size.x - 2 * sprite.margin, sprite.size.y - 2 * sprite.margin};
  shape.top = shape.bottom = color;
  AddSprite(quads, sprite, shape, to);
}

Quads& StagePen::QuadsOf(Texture& texture, const Material& material) {
  static const PropertyBlock none;
  return painter.AddQuads(material, none, texture);
}

void StagePen::Stand(std::string_view name, Vec3 at, float width, Color color, float angle) {
  const AtlasSprite* sprite = art.Find(name);
  if (!sprite) return;
  // One factor serves both axes, so the height follows from the sprite's proportions. A width of
  // 60 where the table's scale is 0.8 gives 0.4 for a sprite 120 wide.
  const float scale = width * table.ScaleAt(at.z) / sprite->size.x;
  AddPivoted(QuadsOf(*sprite), *sprite, StagePose(table.ToStage(at), {scale, scale}, angle), color);
}

void StagePen::Lay(std::string_view name, Vec3 centre, Vec2 size, Color color, Vec3 direction) {
  const AtlasSprite* sprite = art.Find(name);
  if (!sprite) return;
  Quads& quads = QuadsOf(*sprite);
  // `direction` is expected to have length 1, since its length multiplies the size. `across` is it
  // turned by a quarter on the ground: (1, 0, 0) gives (0, 0, 1), away from the viewer.
  const Vec3 along = direction * size.x, across = Vec3(-direction.z, 0, direction.x) * size.y;
  // A length of 150 gives 3 cells. At least one cell keeps the division below from meeting 0, and
  // beyond 24 cells they grow longer than `kGroundCell` instead of more numerous.
  const auto cells_of = [](float length) { return std::clamp(std::ceil(length / kGroundCell), 1.0f, 24.0f); };
  const Vec2 cells = {cells_of(size.x), cells_of(size.y)};
  const Rgba rgba = color;
  for (float row = 0; row < cells.y; ++row) {
    for (float column = 0; column < cells.x; ++column) {
      for (const Vec2 corner : kQuadCorners) {
        const Vec2 part = {(column + corner.x) / cells.x, (row + corner.y) / cells.y};
        const Vec3 point = centre + along * (part.x - 0.5f) + across * (part.y - 0.5f);
        const Vec2 uv = Vec2{sprite->uv.x, sprite->uv.y} + sprite->uv.Size() * part;
        quads.push_back({Vec3(table.ToStage(point)), uv, rgba});
      }
    }
  }
}

void StagePen::LayRibbon(std::string_view name, std::span<const Vec3> pairs) {
  const AtlasSprite* sprite = art.Find(name);
  if (!sprite) return;
  Quads& quads = QuadsOf(*sprite);
  const Rect& uv = sprite->uv;
  // Each step joins the pair before `i` to the pair at `i`, so six points give two quads. Fewer
  // than four draw nothing, and an odd last point is ignored.
  for (size_t i = 2; i + 1 < pairs.size(); i += 2) {
    quads.push_back({Vec3(table.ToStage(pairs[i - 2])), {uv.x, uv.Top()}});
    quads.push_back({Vec3(table.ToStage(pairs[i - 1])), {uv.x, uv.y}});
    quads.push_back({Vec3(table.ToStage(pairs[i + 1])), {uv.Right(), uv.y}});
    quads.push_back({Vec3(table.ToStage(pairs[i])), {uv.Right(), uv.Top()}});
  }
}

void StagePen::Fill(std::string_view name, const Rect& box, Color color) {
  const AtlasSprite* sprite = art.Find(name);
  if (!sprite) return;
  SpriteShape shape;
  shape.box = box;
  shape.type = sprite->border.Empty() ? SpriteType::Simple : SpriteType::Sliced;
  shape.top = shape.bottom = color;
  AddSprite(QuadsOf(*sprite), *sprite, shape);
}

void StagePen::Polygon(const std::array<Vec2, 4>& corners, Color color, std::string_view sprite) {
  const AtlasSprite* found = art.Find(sprite);
  if (!found) return;
  Quads& quads = QuadsOf(*found);
  for (const Vec2 corner : corners) quads.push_back({Vec3(corner), found->uv.Centre(), Rgba(color)});
}

void StagePen::Line(Vec2 from, Vec2 to, float width, Color color) {
  const Vec3 way = Vec3(to - from).Unit();
  // Half the width, a quarter turn left of the way: from (0, 0) to (10, 0) with width 4 it is (0,
  // 2).
  const Vec2 side = Vec2{-way.y, way.x} * (width / 2);
  Polygon({from - side, from + side, to + side, to - side}, color);
}

}  // namespace game::battle
