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

// Whether a picture of the camera fills the screen and lets nothing shine through, such as the still behind a
// pop-up.
bool HidesAllBelow(const Camera& camera);
// Everything that the camera sees, in drawing order, from such a picture on.
void ListDrawItems(const Camera& camera, std::vector<DrawItem>& items);

}  // namespace game
