/*
 * Small rules without state, shared by the hymn's panels.
 */
#include "features/battle_hymn/rules.h"

#include "data/activities/activity_record.h"

namespace game::battle_hymn {

BoxState BoxOf(const OneLevelData& level) {
  // No record, or a state other than ready and opened, counts as closed.
  const int32_t state = level.levelRewardData ? level.levelRewardData->state : kClosed;
  return state == kReady || state == kOpened ? BoxState{state} : kClosed;
}

int32_t NextGoalIcon(int32_t won, std::string_view goals, std::string_view icons) {
  const ProgressParts counts(goals, '|');
  // With goals 3|6|9, three wins give index 1, and nine stay at 2.
  size_t next = 0;
  while (next + 1 < counts.size() && counts.Int(next) <= won) ++next;
  return ProgressParts(icons, '|').Int(next);
}

Turn TurnFrom(int32_t page, int32_t step, int32_t pages, bool all_written) {
  if (page + step < 0) return Turn::IsFirst;
  if (page + step < pages) return Turn::Goes;
  return all_written ? Turn::IsLast : Turn::NotReached;
}

}  // namespace game::battle_hymn
