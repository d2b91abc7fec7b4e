#pragma once

#include <cstdint>

#include "engine/base/shared.h"

namespace game {
struct MineralMaster;
}  // namespace game

// The season arena: fights for points against players of all ranks.
namespace game::arena {

constexpr int32_t kSeasonArena = 188;  // the function

// Between two seasons nobody fights.
bool IsSeasonOn();

enum class ChallengeOf : int32_t { Rival, Report };

// Lets the player set a team, and then fight. `enemy` is a role key, or the key of the report to avenge.
void Challenge(int64_t enemy, ChallengeOf kind, const Shared<MineralMaster>& opponent);

}  // namespace game::arena
