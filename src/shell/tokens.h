#pragma once

#include "engine/base/blocker.h"

namespace game {

// Game time stands still while any of these lives; the speed that was set, also meanwhile, returns
// afterwards.
using PauseToken = Blocker::Token;
[[nodiscard]] PauseToken PauseGame();
[[nodiscard]] PauseToken PauseFight();  // null while none is on

// No touch counts while any of these lives, except on the reconnect dialog and on notices.
using BlockToken = Blocker::Token;
[[nodiscard]] BlockToken BlockTouches();

// The new day sends nobody out while any of these lives.
using StayToken = Blocker::Token;
[[nodiscard]] StayToken StaySignedIn();
bool MustStaySignedIn();

}  // namespace game
