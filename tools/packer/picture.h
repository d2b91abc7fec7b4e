#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace game {

// Pixels in rows from the top, four bytes each: red, green, blue, alpha, not multiplied.
struct Picture {
  int width = 0;
  int height = 0;
  std::vector<uint32_t> pixels;

  Picture() = default;
  Picture(int width, int height)
      : width(width), height(height), pixels(static_cast<size_t>(width) * static_cast<size_t>(height)) {}
  uint32_t& At(int x, int y) {
    return pixels[static_cast<size_t>(y) * static_cast<size_t>(width) + static_cast<size_t>(x)];
  }
  uint32_t At(int x, int y) const { return const_cast<Picture*>(this)->At(x, y); }
};

// Both throw GameError, naming the file.
Picture ReadPng(const std::string& path);
std::string WritePng(const Picture& picture);

}  // namespace game
