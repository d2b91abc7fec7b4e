#pragma once

#include <vector>

#include "data/activities/activity_record.h"
#include "features/offers/public/box_row.h"

namespace game::offers {

// The goals of the hero event for one camp of heroes, sorted by their ids. The one that leads nowhere is
// earned by reaching all others.
std::vector<RewardLine> GoalsOfCamp(const List<Shared<ActivityItemBean>>& items, int32_t camp);

}  // namespace game::offers
