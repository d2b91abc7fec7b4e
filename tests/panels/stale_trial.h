#pragma once

#include <string>
#include <string_view>

namespace game {

class RunningGame;
class ServerProcess;
struct TrialListener;

// Such as a result or a fight: opened anew, the panel shows another one.
bool ShowsAMoment(std::string_view id);

// Whether a screen that was left open shows what it shows when it is opened anew: after the player has done
// something elsewhere or has risen to other levels, and after its first requests were refused. And whether
// drawing it again leaves everything as the player has it: the tab, what is selected and written, and how far
// it is scrolled.
void TryLeftOpen(RunningGame& game, ServerProcess& server, const std::string& id,
                 const TrialListener& listener);

}  // namespace game
