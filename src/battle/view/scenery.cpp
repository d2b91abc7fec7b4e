#include "battle/view/scenery.h"

namespace game::battle {
namespace {

constexpr std::string_view kSun = "scenes/sun_dusk", kHills = "scenes/hill_dusk", kWood = "scenes/table";
constexpr float kTableBehind = 24;  // how far the table reaches beyond the field
constexpr float kPlankWidth = 533;  // of the wood's texture, in scene units
constexpr float kTableStrip = 16;   // stage units
constexpr float kHillsAbove = 62;   // the top of the hills' sprite over the table's edge

void DrawSky(StagePen& pen, float edge) {
  if (const AtlasSprite* sun = pen.art.Find(kSun)) {
    // A taller screen shows more sky, which the sun grows to fill.
    const float scale = std::max(1.0f, (pen.view.Top() - edge) / 104);
    AddPivoted(pen.QuadsOf(*sun), *sun, StagePose({0, edge + 36 * scale}, {scale, scale}));
  }
  const AtlasSprite* hills = pen.art.Find(kHills);
  if (!hills) return;
  const float width = hills->size.x;
  for (float x = (std::floor(pen.view.x / width - 0.5f) + 0.5f) * width; x < pen.view.Right(); x += width) {
    pen.Fill(kHills, {x, edge + kHillsAbove - hills->size.y, width, hills->size.y});
  }
}

// Along a level strip of the stage the ground's texture runs evenly.
void DrawTable(StagePen& pen, float edge) {
  const AtlasSprite* wood = pen.art.Find(kWood);
  if (!wood) return;
  Quads& quads = pen.QuadsOf(*wood);
  const auto add = [&](float x, float y) {
    const Vec3 ground = pen.table.ToGround({x, y}).value_or(Vec3());
    quads.push_back({{x, y}, Vec2{ground.x, ground.z} / kPlankWidth});
  };
  const float column = pen.view.width / 8;
  for (float top = edge; top > pen.view.y; top -= kTableStrip) {
    for (int i = 0; i < 8; ++i) {
      const float left = pen.view.x + column * static_cast<float>(i);
      add(left, top - kTableStrip);
      add(left, top);
      add(left + column, top);
      add(left + column, top - kTableStrip);
    }
  }
}

}  // namespace

void PreloadScenery(StageArt& art, const LevelInfo& level) {
  for (const std::string_view sprite : {kSun, kHills, kWood}) art.Find(sprite);
  art.Find(level.background.sprite);
  for (const DecorationMark& mark : level.decorationList) art.Find(mark.sprite);
}

void DrawGround(StagePen& pen, const LevelInfo& level) {
  const float edge = pen.table.ToStage({0, 0, pen.table.Field().Top() + kTableBehind}).y;
  DrawSky(pen, edge);
  DrawTable(pen, edge);
  const Rect& board = level.background.area;
  pen.Lay(level.background.sprite, {board.Centre().x, 0, board.Centre().y}, board.Size());
}

void DrawLight(StagePen& pen) {
  pen.Fill("ui/glow", Rect::Around({-160, 170}, {1100, 760}), Color::Hex(0xFFC978, 0.2f));
  pen.Fill("ui/vignette", pen.view, Color().WithAlpha(0.8f));
}

}  // namespace game::battle
