#include "battle/view/scenery.h"

#include <algorithm>
#include <span>

namespace game::battle {
namespace {

constexpr std::string_view kSun = "scenes/sun_dusk", kHills = "scenes/hill_dusk", kWood = "scenes/table";
constexpr float kTableBehind = 24;  // how far the table reaches beyond the field
constexpr float kPlankWidth = 533;  // of the wood's texture, in scene units
constexpr float kTableStrip = 16;   // stage units
constexpr float kHillsAbove = 62;   // the top of the hills' sprite over the table's edge
constexpr float kOverlap = 2;       // of the sky behind the table's edge, so that no gap opens

// Takes from upright quads what the table would hide, so that it is not drawn in vain.
void CutBelow(std::span<Vertex> quads, float edge) {
  for (size_t i = 0; i < quads.size(); i += 4) {
    const auto quad = quads.subspan(i, 4);
    const auto [low, high] = std::ranges::minmax(quad, {}, [](const Vertex& v) { return v.position.y; });
    if (low.position.y >= edge || low.position.y == high.position.y) continue;
    const float y = std::min(edge, high.position.y);
    const float part = (y - low.position.y) / (high.position.y - low.position.y);
    for (Vertex& vertex : quad) {
      if (vertex.position.y >= y) continue;
      vertex.position.y = y;
      vertex.uv.y = low.uv.y + (high.uv.y - low.uv.y) * part;
    }
  }
}

void DrawSky(StagePen& pen, float edge) {
  if (const AtlasSprite* sun = pen.art.Find(kSun)) {
    // A taller screen shows more sky, which the sun grows to fill.
    const float scale = std::max(1.0f, (pen.view.Top() - edge) / 104);
    Quads& quads = pen.QuadsOf(*sun);
    const size_t first = quads.size();
    AddPivoted(quads, *sun, StagePose({0, edge + 36 * scale}, {scale, scale}));
    CutBelow(std::span(quads).subspan(first), edge - kOverlap);
  }
  const AtlasSprite* hills = pen.art.Find(kHills);
  if (!hills) return;
  const float width = hills->size.x;
  const size_t first = pen.QuadsOf(*hills).size();
  for (float x = (std::floor(pen.view.x / width - 0.5f) + 0.5f) * width; x < pen.view.Right(); x += width) {
    pen.Fill(kHills, {x, edge + kHillsAbove - hills->size.y, width, hills->size.y});
  }
  CutBelow(std::span(pen.QuadsOf(*hills)).subspan(first), edge - kOverlap);
}

// In level strips, along which the texture runs evenly. What the field hides is left out.
void DrawTable(StagePen& pen, float edge) {
  const AtlasSprite* wood = pen.art.Find(kWood);
  if (!wood) return;
  Quads& quads = pen.QuadsOf(*wood);
  const auto ground = [&](Vec2 at) { return pen.table.ToGround(at).value_or(Vec3()); };
  const auto add_strip = [&](float left, float right, float top) {
    constexpr int kColumns = 8;
    const Vec2 cell = {(right - left) / kColumns, kTableStrip};
    for (int i = 0; i < kColumns && cell.x > 0; ++i) {
      for (const Vec2 corner : {Vec2{0, -1}, Vec2{0, 0}, Vec2{1, 0}, Vec2{1, -1}}) {
        const Vec2 at = Vec2{left + cell.x * static_cast<float>(i), top} + corner * cell;
        quads.push_back({Vec3(at), Vec2{ground(at).x, ground(at).z} / kPlankWidth});
      }
    }
  };
  const Rect& field = pen.table.Field();
  for (float top = edge; top > pen.view.y; top -= kTableStrip) {
    const float far = ground({0, top}).z, near = ground({0, top - kTableStrip}).z;
    if (far > field.Top() || near < field.y) {
      add_strip(pen.view.x, pen.view.Right(), top);
    } else {
      add_strip(pen.view.x, pen.table.ToStage({field.x, 0, far}).x, top);
      add_strip(pen.table.ToStage({field.Right(), 0, far}).x, pen.view.Right(), top);
    }
  }
}

}  // namespace

void PreloadScenery(StageArt& art, const LevelInfo& level) {
  for (const std::string_view sprite : {kSun, kHills, kWood}) art.Find(sprite);
  art.Find(level.background.sprite);
  for (const RoadMapMark& mark : level.roadMapMarkList) art.Find(mark.texture);
  for (const DecorationMark& mark : level.decorationList) art.Find(mark.sprite);
}

void DrawGround(StagePen& pen, const LevelInfo& level) {
  const float edge = pen.table.ToStage({0, 0, pen.table.Field().Top() + kTableBehind}).y;
  DrawSky(pen, edge);
  DrawTable(pen, edge);
  const Rect& board = level.background.area;
  pen.Lay(level.background.sprite, {board.Centre().x, 0, board.Centre().y}, board.Size());
  for (const RoadMapMark& road : level.roadMapMarkList) pen.LayRibbon(road.texture, road.meshvertexList);
}

void DrawLight(StagePen& pen) {
  pen.Fill("ui/glow", Rect::Around({-140, 130}, {800, 460}), Color::Hex(0xFFC978, 0.2f));
  pen.Fill("ui/vignette", pen.view, Color().WithAlpha(0.8f));
}

}  // namespace game::battle
