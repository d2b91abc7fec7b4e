#pragma once

#include "net/request_sink.h"

namespace game {

// No touch counts until the request has ended, however it does, or the reconnect panel opens. A
// screen whose effect follows the answer holds a token of its own from `ended` on.
RequestEnded LockInputUntil(RequestEnded ended);

}  // namespace game
