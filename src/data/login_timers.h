#pragma once

#include <cstdint>
#include <functional>
#include <string>

namespace game {

// Calls `due` once after so many milliseconds, unless the login ends first. Replaces the timer of the same
// key.
void StartLoginTimer(const std::string& key, int64_t delay, std::function<void()> due);
void StopLoginTimer(const std::string& key);

}  // namespace game
