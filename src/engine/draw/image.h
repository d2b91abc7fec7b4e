#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/rgba.h"

namespace game {

// Pixels in memory, lowest row first, as everything on the screen counts upwards. Colours are multiplied by
// their alpha, which blending and filtering need; PNG files hold them unmultiplied, and reading and writing
// convert.
struct Image {
  int width = 0;
  int height = 0;
  std::vector<Rgba> pixels;

  Image() = default;
  Image(int width, int height, Rgba fill = {0, 0, 0, 0});

  // By column and row; outside throws GameError.
  Rgba& At(int x, int y);
  Rgba At(int x, int y) const { return const_cast<Image*>(this)->At(x, y); }

  // Throws GameError that says what is wrong with the bytes. Callable from any thread.
  static Image ReadPng(std::string_view bytes);
  std::string WritePng() const;
};

}  // namespace game
