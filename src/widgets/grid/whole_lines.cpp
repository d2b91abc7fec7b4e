/*
 * Stretches or shrinks the pitch of lines until a whole number of them fills the view.
 */
#include "widgets/grid/whole_lines.h"

#include <cmath>

#include "engine/scene/component_class.h"

namespace game {

static const ComponentClass<WholeLines> kWholeLinesClass;

float WholeLines::PitchFor(float view, float pitch) {
  constexpr float kLeastPart = 0.92f;  // of a line's own length
  // A view of 500 and a pitch of 120 give floor(500 / 110.4) = 4 lines of 503 / 4 = 125.75. If not
  // even one fits, the pitch stays.
  const float lines = std::floor(view / (pitch * kLeastPart));
  return lines > 0 ? (view + kShadow) / lines : pitch;
}

}  // namespace game
