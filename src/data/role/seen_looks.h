#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>

namespace game {

// The heads or frames that the player has looked at: by id, the time at which each had been gained.
using SeenTimes = std::map<int32_t, int64_t>;
// No value for a text that is no such list.
std::optional<SeenTimes> SeenLooks(const std::string& text);
std::string SeenLooksText(const SeenTimes& seen);

}  // namespace game
