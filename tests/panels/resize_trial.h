#pragma once

#include <string>

namespace game {

class RunningGame;
class ServerProcess;
struct TrialListener;

// Whether a screen whose window is resized while it stands open looks as if it had been opened at that size.
void TryResizing(RunningGame& game, ServerProcess& server, const std::string& id,
                 const TrialListener& listener);

}  // namespace game
