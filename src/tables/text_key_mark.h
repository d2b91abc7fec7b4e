#pragma once

#include "tables/table.h"

namespace game {

// The `target` of the columns that the lists mark with "-> text": they hold text keys.
inline constinit Table kTextKeyMark("text", {}, 0);

}  // namespace game
