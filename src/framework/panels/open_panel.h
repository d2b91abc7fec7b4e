#pragma once

#include <string_view>

#include "engine/base/value.h"

namespace game::MUtils {

// Opens a panel of the scene, whether it is built in or a script.
void OpenPanel(std::string_view p_panelID, Args obj = {});

}  // namespace game::MUtils
