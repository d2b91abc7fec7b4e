#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "data/treasure_search/search_treasure.h"
#include "engine/base/math.h"
#include "widgets/items/reward_list.h"

namespace game::treasure_search {

using Search = SearchTreasureActivityDataCenter;
using Event = SearchTreasureGridType;

inline Event EventOf(const GridData& cell) { return Event{cell.gridType}; }

enum class Reach { Done, Next, Ahead };  // of a cell, for the hero on the map
Reach ReachOf(const GridData& cell);

// Where a cell of a row of this length lies on the map. The rows stand side by side, and their cells between
// those of the rows around them.
constexpr float kMapWidth = 2200;
Vec2 PlaceOf(const GridData& cell, size_t row_length, size_t rows);

// What the button of a cell's event says.
std::string_view ActionOf(Event event);

// Whether the map is open or whole, or the tasks that are left can still make it whole.
bool LeadsToTreasure(int32_t pieces_needed);

// The tasks as a list of rewards, in the event's own order.
std::vector<RewardLine> TaskLines(const std::vector<Shared<TreasureTaskData>>& tasks);

}  // namespace game::treasure_search
