#pragma once

#include <string_view>

#include "engine/base/value.h"

namespace game {

// For the sample of a panel that an answer opens: with what that of `before` has opened it, also once it is
// closed.
Args ArgsOfAnswered(std::string_view id);

}  // namespace game
