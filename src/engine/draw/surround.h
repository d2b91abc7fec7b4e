#pragma once

#include "engine/draw/texture.h"

namespace game {

// What a window shows around the screen. No layout is made for a shape that no device or monitor has, so
// the screen takes the middle of such a window.
struct Surround {
  int left = 0, below = 0;  // pixels; the other side has as many
  Ref<Texture> wall;        // repeats itself there

  bool IsSeen() const { return left > 0 || below > 0; }
  // To a window of so many pixels, with the screen in it.
  void Fit(int width, int height);
};
Surround& MainSurround();

}  // namespace game
