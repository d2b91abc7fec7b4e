#pragma once

#include <string>

namespace game {

class RunningGame;
class ServerProcess;
struct TrialListener;

// Whether each button takes what its price says, and brings the rewards that are shown beside it.
void TryPromises(RunningGame& game, ServerProcess& server, const std::string& id, size_t page,
                 const TrialListener& listener);

}  // namespace game
