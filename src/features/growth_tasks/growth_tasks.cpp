/*
 * Joins the rows of the growth tables with the entries of a detail message and makes the lines and
 * marks that the panel shows. EntryOf links the two by the row id that an entry keeps in its
 * param. MarksOf judges a day by the lines of TasksOf, so the marks of a tab agree with its list.
 */
#include "features/growth_tasks/growth_tasks.h"

#include <algorithm>

#include "data/activities/activity_record.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "features/activities/public/reward_state.h"
#include "shell/texts.h"
#include "tables/rows/growth_tasks.h"

namespace game::growth_tasks {

using activities::StateOf;

Shared<ActivityItemBean> EntryOf(const Shared<List<Shared<ActivityItemBean>>>& entries, int32_t row) {
  return FirstWhere(ItemsOf(entries), [=](const auto& entry) { return IntOrZero(entry->param) == row; });
}

std::vector<RewardLine> TasksOf(const Detail& detail, int32_t day) {
  const bool come = day <= detail.curDay;
  std::vector<RewardLine> lines;
  for (const GrowupTaskTemplateVO& row : GrowupTaskTemplateVODataCenter::All()) {
    // Rows of other days are passed over, and so are tasks for which the detail has no entry.
    const auto entry = row.missionDays == day ? EntryOf(detail.activityTaskList, row.id) : nullptr;
    if (!entry) continue;
    // Part 0 is what has been done, part 1 what is needed. The title names the latter.
    const ProgressParts progress(entry->progress);
    lines.push_back({.id = entry->activityItemId,
                     .title = TextOf(row.descId, progress.Int(1)),
                     .rewards = row.rewards(),
                     .state = come ? StateOf(entry->rewardState, RewardState::Go) : RewardState::NotYet,
                     .have = progress.Int(0),
                     .need = progress.Int(1),
                     .entry = entry});
  }
  return lines;
}

std::vector<RewardLine> ScoreRewardsOf(const Detail& detail) {
  std::vector<RewardLine> lines;
  for (const GrowupPointRewardTemplateVO& row : GrowupPointRewardTemplateVODataCenter::All()) {
    // Unlike a task, a reward without an entry keeps its line, with id 0 and NotYet, so the bar
    // has all its steps.
    const auto entry = EntryOf(detail.activityScoreList, row.id);
    lines.push_back({.id = entry ? entry->activityItemId : 0,
                     .rewards = {{row.rewardType, row.rewardID, row.rewardNum}},
                     .state = entry ? StateOf(entry->rewardState) : RewardState::NotYet,
                     .need = row.complete});
  }
  return lines;
}

DayMarks MarksOf(const Detail& detail, int32_t day) {
  const std::vector<RewardLine> tasks = TasksOf(detail, day);
  const auto is_taken = [](const RewardLine& task) { return task.state == RewardState::Collected; };
  const auto is_ready = [](const RewardLine& task) { return task.state == RewardState::Collect; };
  const bool locked = day > detail.curDay;
  // A day that has come but has no tasks counts as finished, since all_of is true for an empty
  // list. The last mark needs no test of locked: before their day all tasks are NotYet.
  return {locked, !locked && std::ranges::all_of(tasks, is_taken), std::ranges::any_of(tasks, is_ready)};
}

}  // namespace game::growth_tasks
