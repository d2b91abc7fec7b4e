#pragma once

#include "battle/sim/setup.h"

namespace game::battle {

enum class EmAutoSendHeroToBattleType : int32_t {
  EnterScene = 1,
  CreateMonster,   // argument: the monster
  EnemyCloseToEn,  // argument: the distance to the end of the road
  TimeCountdown,   // argument: milliseconds of the fight
  ElitCopy,        // at each of the first three
};

// Heroes that a wave's script places on the posts of the running fight, each perhaps with a dialogue.
class AutoSendHeroToBattle {
 public:
  static void AddTempHeroes(BattleSetup& setup);
  static void Init(int32_t waveID);  // also at a restart
  static void TryAutoSendHeroToBattle(EmAutoSendHeroToBattleType type, int32_t arg = 0);
  static void TryAutoSendHeroToBattleByTime(int32_t battleTime);
  static void Update();  // the checks of distance and time
  static bool CreateHero(int32_t towerMarkID, int32_t heroID);
};

}  // namespace game::battle
