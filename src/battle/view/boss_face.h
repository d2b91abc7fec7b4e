#pragma once

#include <array>
#include <cstdint>

#include "battle/sim/effects/animation.h"

namespace game::replay {

// The moods of the anniversary boss, in the order of his row's pictures.
enum class HitPlannnerFaceType : int32_t { Idle = 1, Attack, Cast, Damage };

HitPlannnerFaceType MoodOf(battle::AniType clip, bool is_hurt);
// The picture for what the boss does.
inline int32_t FaceFor(const std::array<int32_t, 4>& faces, battle::AniType clip, bool is_hurt) {
  return faces[static_cast<size_t>(MoodOf(clip, is_hurt)) - 1];
}

}  // namespace game::replay
