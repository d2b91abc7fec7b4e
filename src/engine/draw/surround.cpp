/*
 * Keeps the screen's shape between 5:4 and 12:5, and centres it in a window that is wider or
 * higher than that.
 */
#include "engine/draw/surround.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/screen.h"

namespace game {
namespace {

// Width / height.
constexpr float kSquarest = 5.0f / 4, kWidest = 12.0f / 5;

}  // namespace

void Surround::Fit(int width, int height) {
  if (width <= 0 || height <= 0) return;  // it lies in the task bar
  const auto pixels = [](float length) { return static_cast<int>(std::ceil(length)); };
  Screen& screen = MainScreen();
  // A window of 3000 by 1000 gets a screen of 2400 by 1000, with `left` 300 and `below` 0.
  screen.pixel_width = std::min(width, pixels(static_cast<float>(height) * kWidest));
  screen.pixel_height = std::min(height, pixels(static_cast<float>(width) / kSquarest));
  left = (width - screen.pixel_width) / 2;
  below = (height - screen.pixel_height) / 2;
}

Surround& MainSurround() {
  static Surround surround;
  return surround;
}

}  // namespace game
