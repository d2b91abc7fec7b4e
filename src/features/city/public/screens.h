#pragma once

#include <string_view>

#include "engine/base/value.h"

namespace game::city {

// Whether the client or its scripts have this screen.
bool HasScreen(std::string_view panelId);
// Opens a panel of the scene; for one that this version lacks, a toast says so.
void OpenScreen(std::string_view panelId, Args args = {});

}  // namespace game::city
