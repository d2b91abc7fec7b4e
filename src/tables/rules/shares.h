#pragma once

#include <cstdint>

namespace game {

inline constexpr int32_t kWholeShare = 10'000;  // shares stand in ten-thousandths

}  // namespace game
