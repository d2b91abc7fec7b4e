#pragma once

#include "core/deadline.h"
#include "data/year_boss/hit_plannner_data_center.h"

// The boss of the year's end, whom names call the hit planner.
namespace game::year_boss {

// When the boss awakes today and when he falls asleep; only between them can he be fought. Both have passed
// before his data has come.
enum class Moment { Awakes, FallsAsleep };
inline Deadline TimeOf(Moment moment) {
  const bool is_start = moment == Moment::Awakes;
  const auto info = HitPlannnerDataCenter::GetPlannnerInfo();
  return info ? Deadline::At(info->nowTime + HitPlannnerDataCenter::GetCountDownMilliseconds(is_start))
              : Deadline();
}
inline bool IsAwake() { return TimeOf(Moment::Awakes).Passed() && !TimeOf(Moment::FallsAsleep).Passed(); }

}  // namespace game::year_boss
