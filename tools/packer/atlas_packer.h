#pragma once

#include <nlohmann/json.hpp>
#include <span>
#include <string>
#include <vector>

#include "picture.h"

namespace game {

// A picture that is to lie in an atlas.
struct Sprite {
  std::string name;
  nlohmann::ordered_json about;  // what art.json says of it; goes into the atlas as it is
  Picture picture;
};

struct Size {
  int width = 0;
  int height = 0;
};
struct Place {
  int x = 0;
  int y = 0;
};

inline constexpr int kLargestTexture = 4096;
inline constexpr int kBorder = 2;  // edge pixels repeated around each sprite, so that no neighbour shines in

struct Arrangement {
  Size texture;
  std::vector<Place> places;  // in the order of the rectangles; none if no texture is large enough
};

// Places rectangles, with their borders, in the smallest texture that it finds.
Arrangement Arrange(const std::vector<Size>& sizes);

// One of an atlas's textures, with its name.
struct AtlasPage {
  std::string texture;
  Picture picture;
};

// Paints the sprites into a texture, or into several where they are large, and adds them to the atlas's
// description.
std::vector<AtlasPage> MakeAtlas(std::span<const Sprite> sprites, const std::string& name,
                                 nlohmann::ordered_json& about);

}  // namespace game
