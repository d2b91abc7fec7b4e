#pragma once

#include "engine/base/signal.h"
#include "engine/scene/node.h"

namespace game {
struct BattleNormalSetVO;
}

namespace game::campaign {

// How a request asks for a stage's rewards. A sweep takes those of a stage that was won before, without a
// fight.
enum WayToWin : int32_t { kByFight, kBySweep };

constexpr int32_t kPvpGameMode = 4;  // of a wave that another player's team defends

// True if the stage can be fought; otherwise a tip at the node lists what is missing.
bool CheckStage(const BattleNormalSetVO& wave, Node& at);
// The checks, the formation, and the request once that is saved.
void EnterStage(const BattleNormalSetVO& wave, Node& at);
// The checks, and the request with the saved team.
void FightAtOnce(const BattleNormalSetVO& wave, Node& at);
// Once the server has confirmed that the stamina is too low, the player is led to more of it instead.
void SpendStamina(const BattleNormalSetVO& wave, int32_t fights, Callback<> fight);
void SweepStage(const BattleNormalSetVO& wave, bool isManyTimes);
void OpenStageReset(const BattleNormalSetVO& wave);

}  // namespace game::campaign
