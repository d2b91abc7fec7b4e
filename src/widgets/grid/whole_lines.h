#pragma once

#include "engine/scene/component.h"

namespace game {

// On the box of a UISuperGrid that scrolls: its lines grow or shrink a little, so that none in sight is cut.
class WholeLines : public Component {
 public:
  // From line to line, for a view of this length.
  static float PitchFor(float view, float pitch);

  static constexpr float kShadow = 3;  // of the line that follows the last one in sight, and lies above it
};

}  // namespace game
