#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/draw/material.h"

namespace game {

class Texture;

// Widths along the four edges.
struct Border {
  float left = 0, bottom = 0, right = 0, top = 0;
  bool Empty() const { return left == 0 && bottom == 0 && right == 0 && top == 0; }
};

// One sprite of an atlas. Lengths are units of the logical screen, not texture pixels.
struct AtlasSprite {
  std::string name;
  Ref<Texture> texture;
  Rect uv;              // of the whole sprite; y grows upwards from the sprite's lower edge
  Vec2 size;            // drawn at its natural size, shadow margin included
  Border border;        // these edges keep their size when the sprite is stretched; margin included
  float margin = 0;     // baked shadow: the sprite is drawn this much larger than its box on every side
  Vec2 pivot;           // the point that is placed and turned, from the lower left corner of `size`
  bool tint = false;    // white, to be coloured
  bool tile_x = false;  // repeats
  bool tile_y = false;
  Blend blend = Blend::Normal;
};

// A figure made of several sprites, lowest first, each turned about its pivot, which lies on a joint.
struct Puppet {
  struct Layer {
    std::string sprite;
    Vec2 joint;  // from the foot
  };
  std::string name;
  std::vector<Layer> layers;
};

// Sprites packed into one texture. Its description is JSON; all numbers are texture pixels, y downwards:
//   {"texture": "hud.png", "sprites": {
//     "ui/card": {"rect": [2, 2, 216, 216], "unit": 2, "margin": 28, "border": [80, 80, 88, 80],
//                 "pivot": [108, 108], "tint": true, "tile": "xy", "blend": "multiply"}}}
// `rect` is x, y, width, height. `unit` is how many texture pixels make one unit (2 if absent), `border` goes
// top, right, bottom, left, `pivot` starts at the upper left corner of the rect (its middle if absent),
// `tile` is "x", "y" or "xy", `blend` "add", "screen" or "multiply". A sprite that repeats needs a texture
// of its own, since only whole textures repeat. Leave 4 pixels between sprites, filled with the colour of
// their edge, or neighbours shine through when they are drawn small. "puppets" has the layers of figures:
//   {"elf": [{"texture": "heroes/elf/body", "at": [0, 0]}, {"texture": "heroes/elf/head", "at": [0, -270]}]}
class Atlas : public Asset {
 public:
  // Whatever is wrong is logged once, with its place; the rest works.
  Atlas(std::string_view json, std::string_view name, Ref<Texture> texture);
  // One sprite alone, for textures that no atlas describes.
  explicit Atlas(Ref<Texture> texture, float unit = 2);

  // Null if there is no such sprite.
  const AtlasSprite* Find(std::string_view name) const;
  // The placeholder instead of null; what is missing is logged once.
  const AtlasSprite& Get(std::string_view name, std::string_view user = "") const;
  const std::vector<AtlasSprite>& Sprites() const { return sprites_; }
  const std::vector<Puppet>& Puppets() const { return puppets_; }
  Ref<Texture> GetTexture() const { return texture_; }

 private:
  Ref<Texture> texture_;
  std::vector<AtlasSprite> sprites_;
  std::vector<Puppet> puppets_;
  std::unordered_map<std::string_view, size_t> by_name_;
};

}  // namespace game
