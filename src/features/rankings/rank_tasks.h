#pragma once

#include <vector>

#include "protocol/rank.h"
#include "tables/rows/rankings.h"
#include "widgets/items/reward_list.h"

namespace game::rankings {

// A target within a ranking, and who reached it first.
struct RankTask : Record {
  Ptr<const RankTaskRewardsTemplateVO> row;
  List<Shared<RankTaskInfo>> finishers;  // five at most, in the order of their times

  RewardState State() const;  // for the player
};

// All tasks of a ranking, in the table's order.
std::vector<Shared<RankTask>> TasksOf(int32_t rankType, const Shared<List<Shared<RankTaskInfo>>>& finishers);

}  // namespace game::rankings
