#pragma once

#include <cstdint>
#include <optional>

namespace game::battle {

// How a tip moves after it has appeared.
enum class BehaviorType : int32_t { None, BlowOut, Breathe, Combo, DeadWord };

struct TipPose {
  float scale = 1, rise = 0, alpha = 1;
};

// A floating tip `seconds` after it appeared; nullopt once it has ended.
std::optional<TipPose> TipPoseAt(BehaviorType type, float seconds);

}  // namespace game::battle
