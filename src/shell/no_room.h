#pragma once

#include <cstdint>
#include <string>

namespace game {

// In bytes.
inline constexpr int64_t kRoomToPlay = 1 << 20;       // for what the game keeps of the player
inline constexpr int64_t kRoomForAPackage = 8 << 20;  // the largest one

// What to do if the device has no room for so many bytes more; empty if it has.
std::string NoRoomText(int64_t bytes);

// This text, which blames a file, unless the system lets the game open no more of them.
std::string UnlessFewFiles(std::string text);

}  // namespace game
