#pragma once

#include <cstdint>

#include "enums/buildings.h"

// Where the city's buttons and buildings lead.
namespace game::city {

void EnterBuilding(EmBuildingName building, int32_t functionID);

}  // namespace game::city
