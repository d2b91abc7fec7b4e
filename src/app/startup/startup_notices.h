#pragma once

#include <string>

#include "engine/base/signal.h"

namespace game {

// The two ends of a start-up that cannot go on. However the notice is closed, its action runs.
void ShowRetryNotice(Callback<> retry, std::string text = {});  // without a text: the server is not reached
void ShowQuitNotice(std::string text);

}  // namespace game
