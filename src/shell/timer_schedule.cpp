/*
 * Turns the world's real time from seconds into whole milliseconds, rounded to the nearest: 1.2346
 * becomes 1235.
 */
#include "shell/timer_schedule.h"

#include <cmath>

#include "engine/scene/component_class.h"
#include "engine/scene/world.h"

namespace game {

static const ComponentClass<TimerSchedule> kTimerScheduleClass;

int64_t LocalMilliseconds() { return std::llround(World::Current().Clock().real_time * 1000); }

}  // namespace game
