#pragma once

#include <cstdint>
#include <optional>

#include "data/activities/activity_record.h"

namespace game {

// The event of rich mines, or null. It has a type of its own, or is one of the city's events with their page.
Shared<OperationActiviyData> RichMines();

// How much more the mines yield now, in hundredths of a percent; nothing while no such event runs.
std::optional<int32_t> ExtraMineYield();

}  // namespace game
