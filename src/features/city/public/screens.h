#pragma once

#include <string_view>

#include "engine/base/value.h"
#include "framework/panels/open.h"

namespace game::city {

using game::HasScreen;
// Opens a panel of the scene; for one that this version lacks, a toast says so.
void OpenScreen(std::string_view panelId, Args args = {});

}  // namespace game::city
