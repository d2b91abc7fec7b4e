#pragma once

#include <cstdint>
#include <string>

namespace game {

// A number for a narrow place: 1,284 or 18.6K or 2.1M.
std::string ShortNumber(int64_t number);

}  // namespace game
