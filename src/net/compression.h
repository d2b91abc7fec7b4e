#pragma once

#include "net/wire.h"

namespace game {

// Snappy's raw block format. What unpacks to more than 8 MiB, or not at all, throws GameError.
Bytes Compress(ByteView data);
Bytes Uncompress(ByteView data);

}  // namespace game
