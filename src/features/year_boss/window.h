#pragma once

#include "core/deadline.h"
#include "data/year_boss/hit_plannner_data_center.h"

// The boss of the year's end, whom names call the hit planner.
namespace game::year_boss {

// The hours in which the boss can be fought today. Both have passed before its data has come.
inline Deadline WindowAt(bool is_start) {
  const auto info = HitPlannnerDataCenter::GetPlannnerInfo();
  return info ? Deadline::At(info->nowTime + HitPlannnerDataCenter::GetCountDownMilliseconds(is_start))
              : Deadline();
}
inline bool IsAwake() { return WindowAt(true).Passed() && !WindowAt(false).Passed(); }

}  // namespace game::year_boss
