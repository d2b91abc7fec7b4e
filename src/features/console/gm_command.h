#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace game::console {

// The address that gives a game master's command to the game server in effect. None without a server, for a
// command with control characters, and in a release build.
std::optional<std::string> CommandUrl(std::string_view command);

}  // namespace game::console
