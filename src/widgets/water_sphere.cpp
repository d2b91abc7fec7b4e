/*
 * Fills the sprite with what ShownLevel() makes of the level: 0.05 gives 0.08.
 */
#include "widgets/water_sphere.h"

#include "engine/scene/component_class.h"

namespace game {

static const ComponentClass<WaterSphere> kWaterSphereClass;

void WaterSphere::SetWaterLevel(float lv) { waterRenderer->SetFillAmount(ShownLevel(lv)); }

}  // namespace game
