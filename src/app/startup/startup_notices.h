#pragma once

#include <string>

#include "engine/base/signal.h"

namespace game {

// The two ends of a start-up that cannot go on. However the notice is closed, its action runs.
// Without a text: the server is not reached. Only with a `cancel` there is another way than to try again.
void ShowRetryNotice(Callback<> retry, std::string text = {}, Callback<> cancel = {});
void ShowQuitNotice(std::string text);

}  // namespace game
