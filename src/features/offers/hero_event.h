#pragma once

#include <vector>

#include "data/activities/activity_record.h"
#include "features/offers/public/box_row.h"

namespace game::offers {

// By their ids. What has nowhere to go to is earned by reaching the camp's other goals.
std::vector<RewardLine> GoalsOfCamp(const List<Shared<ActivityItemBean>>& items, int32_t camp);

}  // namespace game::offers
