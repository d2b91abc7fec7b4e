#pragma once

#include <string_view>

#include "engine/base/signal.h"

namespace game::global {

// Asks before a forced content update is downloaded. The other button quits, so `cancel` must do that.
void OpenForcedUpdatePrompt(std::string_view text, Callback<> ok, Callback<> cancel);

}  // namespace game::global
