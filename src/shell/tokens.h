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

// Nobody sees how a scene or a screen is put together while any of these lives: the window keeps its picture,
// for a second at most.
using PictureToken = Blocker::Token;
[[nodiscard]] PictureToken KeepPicture();

// The new day sends nobody out while any of these lives.
using StayToken = Blocker::Token;
[[nodiscard]] StayToken StaySignedIn();
bool MustStaySignedIn();

}  // namespace game
