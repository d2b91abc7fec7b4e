#pragma once

#include <cstdint>

#include "battle/sim/handle.h"

namespace game::battle {

// The roles in which a row of EffectTemplateVO can be played; each has columns of its own.
enum class EffectPlayType : int32_t { RELEASE = 1, FLIGHT, PLACEMENT, HITDAMAGE, HITCURE };
// How a shot moves, as the row says.
enum class EffectFlyType : int32_t { None, Line, Parabola, Bounce, Penetrate, Laser };

// Where an effect sits on an actor. JiaoG is at his feet, where it stays behind; the last four cover a side
// of a replayed fight or the sky above it.
// clang-format off
enum class EffectPoint : int32_t {
  Root, Head, Hand, Center, Ground, Weapon, JiaoG, Halo, Whole, Wholeoppo, Skymy, Skyoppo,
};
// clang-format on

class EffectData;
// One play of an effect: null once it has ended.
using EffectRef = Handle<EffectData>;

}  // namespace game::battle
