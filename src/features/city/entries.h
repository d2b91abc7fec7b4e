#pragma once

#include <cstdint>
#include <string_view>

#include "engine/base/value.h"
#include "enums/buildings.h"

// Where the city's buttons and buildings lead.
namespace game::city {

// Whether the client or its scripts have this screen.
bool HasScreen(std::string_view panelId);
// Opens a panel of the scene; for one that this version lacks, a toast says so.
void OpenScreen(std::string_view panelId, Args args = {});

void EnterBuilding(EmBuildingName building, int32_t functionID);

}  // namespace game::city
