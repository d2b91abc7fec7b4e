/*
 * Turns the entries of an activity's detail into lines for a reward list. GoalsOf goes through the
 * entries, takes from ReadingOf how this kind of activity writes its progress, and has StateOf
 * translate the server's reward state. An entry that stands for all the others is recognised by
 * IsTotal and filled in differently.
 */
#include "features/activities/goals.h"

#include <algorithm>

#include "core/durations.h"
#include "data/activities/progress_texts.h"
#include "enums/activities.h"
#include "shell/server_clock.h"
#include "shell/texts.h"

namespace game::activities {
namespace {

// Which parts of `progress` a kind of activity shows: the text, and from where on the target and what is
// reached.
struct Reading {
  ActivityType type;
  std::string (*text)(const ActivityItemBean&);
  // Index of the target among the parts; what is reached stands right after it.
  size_t target;
};
constexpr Reading kUsual = {ActivityType::NONE, ProgressTexts::GetProgressText, 1};
constexpr Reading kReadings[] = {
    {ActivityType::HERO_ACTIVITY, ProgressTexts::GetSpecialProgressText, 3},
    {ActivityType::NEW_TASKREACH_ACTIVITY, ProgressTexts::GetSpecialProgressTextForTaskReach, 1}};

constexpr std::string_view kForAllOthers = "1";  // the `jumpTo` of an entry for reaching all the others

// Returns the table's own entry, not a copy, because IsTotal compares its address with that of
// kUsual.
const Reading& ReadingOf(ActivityType type) {
  const auto reading = std::ranges::find(kReadings, type, &Reading::type);
  return reading == std::end(kReadings) ? kUsual : *reading;
}

}  // namespace

RewardState StateOf(int32_t reward_state, RewardState unfinished) {
  switch (ActivityRewardState{reward_state}) {
    case ActivityRewardState::Finish: return RewardState::Collect;
    case ActivityRewardState::Gained: return RewardState::Collected;
    case ActivityRewardState::OverTime: return RewardState::Missed;
    // An unfinished entry, or a state not named above, becomes whatever the caller passed in.
    default: return unfinished;
  }
}

// Only the kinds with a reading of their own have such an entry.
bool IsTotal(const OperationActiviyData& activity, const ActivityItemBean& item) {
  return item.jumpTo == kForAllOthers && &ReadingOf(activity.Type()) != &kUsual;
}

int32_t CountReached(const List<Shared<ActivityItemBean>>& items) {
  return static_cast<int32_t>(std::ranges::count_if(items, [](const auto& item) {
    constexpr size_t kTarget = 3, kReached = 4;
    const ProgressParts parts(item->progress);
    // Progress with fewer than five parts isn't counted, and neither is the total. With a target
    // of 10, an entry at 10 counts and one at 7 doesn't.
    return item->jumpTo != kForAllOthers && parts.size() > kReached &&
           parts.Int(kTarget) == parts.Int(kReached);
  }));
}

std::vector<RewardLine> GoalsOf(const OperationActiviyData& activity) {
  const Reading& reading = ReadingOf(activity.Type());
  const auto model = ActivtyTemplateType{activity.activityListData->modelType};
  std::vector<RewardLine> goals;
  for (const auto& item : activity.Items()) {
    // The reference holds until the next emplace_back, so it must not be kept beyond this round.
    RewardLine& goal =
        goals.emplace_back(RewardLine{.id = item->activityItemId, .rewards = item->itemRewardList});
    if (IsTotal(activity, *item)) {
      goal.id = kTotalReward;
      goal.title = TextOf(item->progress);
      goal.state = StateOf(activity.activityItemDetail->globalRewardState);
      if (activity.Type() == ActivityType::HERO_ACTIVITY) {
        goal.have = CountReached(activity.Items());
        // The total is itself among the items: of 8 entries, 7 are to be reached.
        goal.need = std::ssize(activity.Items()) - 1;
      }
      continue;
    }
    goal.title = reading.text(*item);
    goal.state = StateOf(item->rewardState, WayTo(item->jumpTo));
    if (model != ActivtyTemplateType::CommonWithProgressBar) continue;
    const ProgressParts parts(item->progress);
    // The usual reading takes parts 1 and 2, that of HERO_ACTIVITY parts 3 and 4.
    goal.need = parts.Long(reading.target);
    goal.have = parts.Long(reading.target + 1);
  }
  // Sorted after the loop, when the total has its new id of 100 and so comes after entries with
  // lower ids.
  std::ranges::stable_sort(goals, {}, &RewardLine::id);
  return goals;
}

int64_t SettlementBefore(int64_t end, int32_t hour) {
  // Multiplied before dividing, so that a zone of 330 minutes keeps its half hour.
  const int64_t zone = ServerZoneMinutes() * kHour / 60;
  // Days are cut on the server's clock face, so the zone is added first and taken off again in the
  // result. For hour 22, an end at 23:00 gives 22:00 of the same day, and an end at midnight gives
  // 22:00 of the day before.
  const int64_t face = end + zone, midnight = face - face % kDay;
  const bool on_last_day = (face - midnight) / kHour > hour;
  return midnight - (on_last_day ? 0 : kDay) + hour * kHour - zone;
}

}  // namespace game::activities
