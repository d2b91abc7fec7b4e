/*
 * Writes a transfer speed, or starts a one-off script timer when the count is negative.
 */
#include "shell/script_hooks.h"

#include "core/numbers.h"
#include "engine/base/math.h"
#include "shell/timer_schedule.h"

namespace game::MUtils {

std::string FormatBytesSpeed(int64_t bytesCount, float inTime) {
  if (bytesCount >= 0)
    return FormatBytes(inTime > 0 ? TruncTo<int64_t>(static_cast<double>(bytesCount) / inTime) : 0) + "/s";
  // Numbers the keys, as in script-timer-1, so that no timer replaces an earlier one.
  static int64_t timers = 0;
  const std::string key = Join("script-timer-", ++timers);
  TimerSchedule::GetInstance()->AddSchedule(
      key, [key] { ILRContext::CallStaticFunc("MoudleApplication", "OnTick", {key}); },
      TruncTo<int64_t>(inTime * 1000));
  return key;
}

}  // namespace game::MUtils
