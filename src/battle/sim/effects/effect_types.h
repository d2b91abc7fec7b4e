#pragma once

#include <cstdint>

#include "battle/sim/handle.h"

namespace game::battle {

enum class EffectPlayType : int32_t { RELEASE = 1, FLIGHT, PLACEMENT, HITDAMAGE, HITCURE };
enum class EffectFlyType : int32_t { None, Line, Parabola, Bounce, Penetrate, Laser };

// clang-format off
enum class EffectPoint : int32_t {
  Root, Head, Hand, Center, Ground, Weapon, JiaoG, Halo, Whole, Wholeoppo, Skymy, Skyoppo,
};
// clang-format on

class EffectData;
// One play of an effect: null once it has ended.
using EffectRef = Handle<EffectData>;

}  // namespace game::battle
