#pragma once

#include <cstdint>
#include <string_view>

namespace game::replay_hud {

// Whether a replay can be skipped, and from when on.
struct SkipRule {
  bool isShown = true;
  bool isLocked = false;  // shown, but the player has to get further first
  float wait = 0;         // seconds of the replay's own time
};
// Of the running fight, by its mode, the role's level and the functions that are open.
SkipRule SkipOfFight();
SkipRule SkipAllOfFight();  // only a double tower has several fights

// What locks the skipping of the running fight: a low floor of the tower, or a function of the role.
bool IsBelowSkippedFloors();
bool NeedsSkipFunction();

// `setting` is "level,seconds": up to that level the player waits so long. Returns 0 for other texts.
float NewcomersWait(std::string_view setting, int32_t level);

// The speed after a tap on the speed button: 1, 2, 3, and back to the normal one.
struct Speeds {
  float normal = 1;
  bool hasTriple = false;
};
float NextSpeed(float now, const Speeds& speeds);

}  // namespace game::replay_hud
