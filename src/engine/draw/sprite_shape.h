#pragma once

#include "engine/draw/atlas.h"
#include "engine/draw/vertex.h"

namespace game {

enum class SpriteType { Simple, Sliced, Tiled, Filled };
enum class FillDirection { Horizontal, Vertical, Radial90, Radial180, Radial360 };
enum class Flip { None, Horizontally, Vertically, Both };

template <>
struct EnumNames<SpriteType> {
  static constexpr std::pair<std::string_view, SpriteType> kAll[] = {{"simple", SpriteType::Simple},
                                                                     {"sliced", SpriteType::Sliced},
                                                                     {"tiled", SpriteType::Tiled},
                                                                     {"filled", SpriteType::Filled}};
};
template <>
struct EnumNames<FillDirection> {
  static constexpr std::pair<std::string_view, FillDirection> kAll[] = {
      {"horizontal", FillDirection::Horizontal},
      {"vertical", FillDirection::Vertical},
      {"radial90", FillDirection::Radial90},
      {"radial180", FillDirection::Radial180},
      {"radial360", FillDirection::Radial360}};
};
template <>
struct EnumNames<Flip> {
  static constexpr std::pair<std::string_view, Flip> kAll[] = {{"none", Flip::None},
                                                               {"horizontally", Flip::Horizontally},
                                                               {"vertically", Flip::Vertically},
                                                               {"both", Flip::Both}};
};

// How a sprite fills its box.
struct SpriteShape {
  Rect box;  // without the sprite's shadow margin, which lies around it
  SpriteType type = SpriteType::Simple;
  Flip flip = Flip::None;
  bool fill_centre = true;  // of a sliced sprite
  FillDirection direction = FillDirection::Radial360;
  float fill = 1;       // how much of a filled sprite shows, 0 to 1
  bool invert = false;  // fill from the other end
  Color top = {};       // colours of the upper and lower edge
  Color bottom = {};
  bool grey = false;
};

// How wide the baked shadow lies around a box of this size: where borders keep their size, it does, too;
// otherwise it is stretched along.
Vec2 MarginAround(const AtlasSprite& sprite, Vec2 box);

// Appends the quads of the sprite, moved by `to`.
void AddSprite(Quads& quads, const AtlasSprite& sprite, const SpriteShape& shape, const Matrix& to = {});

}  // namespace game
