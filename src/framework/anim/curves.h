#pragma once

#include <cstdint>
#include <string_view>
#include <utility>

#include "engine/base/math.h"
#include "engine/scene/field.h"

namespace game {

// What a small animation changes and along which curve. The value decides the channel: up to
// Pos_EaseOutElastic a position, up to Scale_Bounce a scale, up to Alpha_Breath an alpha; beyond that nothing
// changes and only the time passes.
enum class CurveMethod : int32_t {
  Pos_Linear,
  Pos_EaseIn,
  Pos_EaseOut,
  Pos_EaseInOut,
  Pos_EaseOutElastic,
  Scale_Linear = 6,
  Scale_EastIn,
  Scale_EastOut,
  Scale_Appear,
  Scale_ElasticAppear,
  Scale_ElasticDisappear,
  Scale_Jump,    // Jump, breath and bounce play around the end value
  Scale_Breath,  // and this one never ends by itself
  Scale_Bounce,
  Alpha_Linear = 16,
  Alpha_EaseIn,
  Alpha_EaseOut,
  Alpha_Breath,
};

// The value at a part of the way, which is held to 0..1. A method of another channel is linear.
Vec3 UpdateVector3(Vec3 from, Vec3 to, float factor, CurveMethod method);
Vec3 UpdateScale(Vec3 from, Vec3 to, float factor, CurveMethod method);
float UpdateFloat(float from, float to, float factor, CurveMethod method);

}  // namespace game
