#pragma once

#include <span>

#include "battle/view/stage_art.h"
#include "battle/view/table_view.h"
#include "engine/draw/texture.h"
#include "engine/draw/vertex.h"

namespace game {
class Painter;
}

namespace game::battle {

inline constexpr Color kCream = Color::Hex(0xFFF8E8), kInk = Color::Hex(0x33233F),
                       kShade = Color::Hex(0x1D1226);

// A pose on the stage; the angle is degrees to the left.
Matrix StagePose(Vec2 at, Vec2 scale, float angle = 0);
// Appends the sprite with its pivot at the origin of `to`.
void AddPivoted(Quads& quads, const AtlasSprite& sprite, const Matrix& to, Color color = {});
// A sine of `cycles` whole turns.
inline float Swing(float cycles) { return std::sin(cycles * 2 * kPi); }

// Draws one frame of the stage. A sprite that has not arrived is left out.
class StagePen {
 public:
  Painter& painter;
  StageArt& art;
  const TableView& table;
  Rect view;       // what the camera sees
  float time = 0;  // seconds of the battle, between its ticks
  float lag = 0;   // seconds by which the frame is behind the last tick

  // Above it hang the panel's plates, which would hide a bar or a number.
  float Ceiling() const { return view.Top() - 88; }

  Quads& QuadsOf(Texture& texture, const Material& material);
  Quads& QuadsOf(const AtlasSprite& sprite) {
    return QuadsOf(*sprite.texture, Material::Plain(sprite.blend));
  }

  // Upright, with its pivot at a point of the scene; `width` in scene units.
  void Stand(std::string_view sprite, Vec3 at, float width, Color color = {}, float angle = 0);
  // On the ground; `size` is along and across `direction`.
  void Lay(std::string_view sprite, Vec3 centre, Vec2 size, Color color = {}, Vec3 direction = {1, 0, 0});
  // On the ground, once between each two pairs of points. A pair goes across, from left to right.
  void LayRibbon(std::string_view sprite, std::span<const Vec3> pairs);
  // These take stage units.
  void Fill(std::string_view sprite, const Rect& box, Color color = {});
  // In the colour at the sprite's centre; one from the atlas of what is drawn next saves a draw call.
  void Polygon(const std::array<Vec2, 4>& corners, Color color, std::string_view sprite = "ui/plain");
  void Line(Vec2 from, Vec2 to, float width, Color color);
};

}  // namespace game::battle
