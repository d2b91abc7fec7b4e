#pragma once

#include <cstdint>

namespace game {
enum class EmBuildingName : int32_t;
}

// Where the city's buttons and buildings lead.
namespace game::city {

void EnterBuilding(EmBuildingName building, int32_t functionID);

}  // namespace game::city
