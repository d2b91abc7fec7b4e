#pragma once

#include "protocol/activity.h"
#include "widgets/items/reward_list.h"

// An event for new players: each of its days brings tasks.
namespace game::growth_tasks {

using Detail = GC_Show_GrowthTaskActivityDetail_Msg;

// The tasks that a day brings. Before it has come, they can only be looked at.
std::vector<RewardLine> TasksOf(const Detail& detail, int32_t day);

// What the number of finished tasks earns.
std::vector<RewardLine> ScoreRewardsOf(const Detail& detail);

struct DayMarks {
  bool locked = false;
  bool finished = false;  // all has been taken
  bool ready = false;     // something can be taken
};
DayMarks MarksOf(const Detail& detail, int32_t day);

// The entry of a configuration row, or null.
Shared<ActivityItemBean> EntryOf(const Shared<List<Shared<ActivityItemBean>>>& entries, int32_t row);

}  // namespace game::growth_tasks
