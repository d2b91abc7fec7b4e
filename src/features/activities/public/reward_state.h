#pragma once

#include "widgets/items/reward_list.h"

namespace game::activities {

// What an entry's `rewardState` means for its reward. `unfinished` is what the player can do meanwhile.
RewardState StateOf(int32_t reward_state, RewardState unfinished = RewardState::NotYet);

}  // namespace game::activities
