#pragma once

#include "data/activities/activity_record.h"

namespace game::activities {

// Which of the daily boxes, which are in the order of their days, the player is shown first: today's, and
// once that is bought the next one.
int32_t BoxToShow(const List<Shared<ActivityItemBean>>& boxes, int32_t today);

}  // namespace game::activities
