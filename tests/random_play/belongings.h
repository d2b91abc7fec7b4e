#pragma once

#include <set>
#include <string>

namespace game {

// What the player has by the client's stores, a line for each thing.
std::set<std::string> Belongings();

}  // namespace game
