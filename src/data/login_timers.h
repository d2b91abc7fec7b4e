#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "core/deadline.h"

namespace game {

// Calls `due` once after so many milliseconds, unless the login ends first. Replaces the timer of the same
// key.
void StartLoginTimer(const std::string& key, int64_t delay, std::function<void()> due);
// The same for a moment of the server.
void StartLoginTimer(const std::string& key, Deadline end, std::function<void()> due);
// For a time at whose end the server is asked what follows: calls `ask` then, but in 5 s at the earliest.
void AskAtEnd(const std::string& key, Deadline end, std::function<void()> ask);
void StopLoginTimer(const std::string& key);
// After the server has told its time: what it says is over isn't waited for any longer.
void FollowServerClock();

}  // namespace game
