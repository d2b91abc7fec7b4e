/*
 * Turns a water level into the fill amount of a sprite, levels outside 0 to 1 included.
 */
#include "widgets/waiting/water_sphere.h"

#include <algorithm>

#include "engine/scene/component_class.h"

namespace game {

static const ComponentClass<WaterSphere> kWaterSphereClass;

void WaterSphere::SetWaterLevel(float lv) {
  constexpr float kLittle = 0.1f, kShownForLittle = 0.08f;
  const bool is_little = lv > 0 && lv < kLittle;
  // 0.02 and 0.09 both show as 0.08, and 1.7 shows as 1.
  waterRenderer->SetFillAmount(is_little ? kShownForLittle : std::clamp(lv, 0.0f, 1.0f));
}

}  // namespace game
