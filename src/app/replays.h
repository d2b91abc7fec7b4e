#pragma once

#include <cstdint>
#include <string>

namespace game {

// The names that --replay takes, with commas between them.
std::string ReplayKinds();

// Asks the server for the report of a fight of that kind, which starts its replay. In a program without a
// window it runs fast, and the program ends with its result. Throws GameError for an unknown kind.
void StartReplay(const std::string& kind, uint64_t seed);

}  // namespace game
