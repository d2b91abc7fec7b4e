#pragma once

#include "engine/base/math.h"

namespace game {

// The logical screen: whatever the device, its height is that of the first UI root, so that a fight and a
// layout do not depend on the phone. Points start at the lower left corner.
struct Screen {
  int pixel_width = 1280;
  int pixel_height = 720;
  float height = 720;  // units

  float PixelsPerUnit() const { return static_cast<float>(pixel_height) / height; }
  float Width() const { return static_cast<float>(pixel_width) / PixelsPerUnit(); }
  Vec2 Size() const { return {Width(), height}; }
  // A point of the window, in physical pixels from its upper left corner.
  Vec2 FromPixel(Vec2 pixel) const { return {pixel.x / PixelsPerUnit(), height - pixel.y / PixelsPerUnit()}; }
};

// The screen of the program. The surround keeps its pixels up to date, the UI root its height.
Screen& MainScreen();

}  // namespace game
