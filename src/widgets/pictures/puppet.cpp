/*
 * Draws a paper doll from the layers of its atlas, or a figure in one piece, by appending quads.
 * RestingPose() gives the angles for a moment, AddPuppet() turns a pose into a matrix for each
 * layer, and AddOnPivot() puts a sprite's pivot on the origin of its matrix.
 */
#include "widgets/pictures/puppet.h"

#include <numbers>

#include "engine/draw/sprite_shape.h"

namespace game {
namespace {

// The shadow is the doll once more, laid on the ground behind it.
constexpr Color kShadow = Color::Hex(0x1D1226, 0.3f);
constexpr float kShadowHeight = 0.42f;
constexpr float kShadowLean = 1.28f;  // the tangent of 52 degrees

std::string_view LimbOf(std::string_view sprite) {
  // "doll/left_rim" gives "left", so a limb and its rim turn together. Without a slash, npos + 1
  // wraps to 0 and nothing is removed.
  sprite.remove_prefix(sprite.rfind('/') + 1);
  if (sprite.ends_with("_rim")) sprite.remove_suffix(4);
  return sprite;
}

float AngleOf(std::string_view part, const PuppetPose& pose) {
  return part == "head" ? pose.head : part == "left" ? pose.left : part == "right" ? pose.right : 0;
}

void AddOnPivot(Quads& quads, const AtlasSprite& sprite, Color color, const Matrix& to, bool grey) {
  SpriteShape shape;
  shape.grey = grey;
  shape.box = {-sprite.pivot.x, -sprite.pivot.y, sprite.size.x, sprite.size.y};
  shape.top = shape.bottom = color;
  AddSprite(quads, sprite, shape, to);
}

}  // namespace

PuppetPose RestingPose(double seconds) {
  // The periods are 6.4 and 3.2 seconds, so the whole pose repeats every 6.4; a shift is a
  // fraction of a period.
  const auto wave = [seconds](double period, double shift) {
    return static_cast<float>(std::sin((seconds / period + shift) * 2 * std::numbers::pi));
  };
  return {0.5f * wave(6.4, 0), 1.2f * wave(6.4, 0.2), 1.5f * wave(3.2, 0.1), -1.2f * wave(3.2, 0.15),
          wave(3.2, 0)};
}

void AddFlatFigure(Quads& quads, const AtlasSprite& figure, const Matrix& to, bool grey) {
  AddOnPivot(quads, figure, {}, to, grey);
}

void AddGroundShadow(Quads& quads, const AtlasSprite& figure, const Matrix& to) {
  // A point 100 above the foot lands 42 up and about 54 to the side, while the foot stays.
  const Matrix ground = {
      {1, 0, 0, 0, kShadowHeight * kShadowLean, kShadowHeight, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1}};
  AddOnPivot(quads, figure, kShadow, to * ground, false);
}

void AddPuppet(Quads& quads, const Atlas& atlas, const PuppetPose& pose, const Matrix& to, bool grey) {
  if (atlas.Puppets().empty()) return;
  const Matrix whole = to * Matrix::Pose({}, Quat::Euler({0, 0, pose.lean}), {1, 1, 1});
  for (const Puppet::Layer& layer : atlas.Puppets()[0].layers) {
    const std::string_view part = LimbOf(layer.sprite);
    const AtlasSprite& sprite = atlas.Get(layer.sprite);
    Vec3 joint(layer.joint);
    Vec3 scale = {1, 1, 1};
    if (part == "body") {
      // The body grows by exactly `rise`: 1 on a height of 50 scales it by 1.02. The other layers
      // move up by as much.
      scale.y += pose.rise / sprite.size.y;
    } else {
      joint.y += pose.rise;
    }
    AddOnPivot(quads, sprite, {},
               whole * Matrix::Pose(joint, Quat::Euler({0, 0, AngleOf(part, pose)}), scale), grey);
  }
}

}  // namespace game
