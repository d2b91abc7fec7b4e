#pragma once

#include <vector>

#include "engine/draw/camera.h"
#include "engine/draw/draw_call.h"
#include "engine/draw/drawable.h"

namespace game {

// One thing that a camera draws: either a draw call of the toolkit or a component.
struct DrawItem {
  DrawCall* call = nullptr;
  Drawable* drawable = nullptr;
  int order = 0;
  int queue = 0;
  float depth = 0;
  int32_t id = 0;
};

// Everything that the camera sees, in drawing order. A picture that fills the screen and lets nothing shine
// through, such as the still behind a pop-up, comes first: what lies below isn't seen. Returns whether there
// is one.
bool ListDrawItems(const Camera& camera, std::vector<DrawItem>& items);

}  // namespace game
