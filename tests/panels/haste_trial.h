#pragma once

#include <string>

namespace game {

class RunningGame;
class ServerProcess;
struct TrialListener;

// Whether a hasty finger pays what nobody meant to, while each answer takes a second.
void TryHaste(RunningGame& game, ServerProcess& server, const std::string& id, size_t page,
              const TrialListener& listener);

}  // namespace game
