#pragma once

#include <cstdint>

namespace game {

// Ids of clubs and of their members end in the four digits of their server.
inline constexpr int32_t kServerIdLimit = 10000;

namespace MUtils {
// The player as clubs and forts know him: account and server, not the role key.
int64_t GetSelfUID();
}  // namespace MUtils

}  // namespace game
