#pragma once

#include <gtest/gtest.h>

#include <optional>

#include "battle/sim/actors/monster.h"
#include "battle/sim/battle.h"
#include "battle/sim/posts.h"
#include "battle/sim/world.h"
#include "tables/rows/waves.h"

namespace game::battle {

// Loads the sample game's tables in place of whatever an earlier test left.
void LoadSampleTables();
// The sample wave on its battlefield, with the sample team.
BattleSetup SampleFight(int32_t waveId, uint64_t seed);

// A straight road along x from 0 to 2000 with the end point at its end, posts 1 to 3 beside it at x = 500,
// 1000 and 1500, a ranged and a melee hero without skills, one more ranged hero for the bench, and a harmless
// monster. Tests change the rows and the setup before they call Open.
class ArenaTest : public testing::Test {
 protected:
  static constexpr int32_t kWave = 77001, kWalker = 77002, kGroup = 77003;
  static constexpr int32_t kArcher = 0, kGuard = 1;

  ArenaTest();
  BattleWorld& Open();
  BattleWorld& Fight();  // opens the battle if need be, and runs until it is fighting
  void Run(int32_t ticks);
  void RunToEnd();
  Refusal Do(const Command& command) { return battle->Do(command); }
  HeroAI& Send(int32_t hero, int32_t post);
  MonsterAI& Spawn(float distance);
  int32_t Count(EventKind kind) const;

  BattleNormalSetVO wave{};
  BattleGroupVO group{};
  MonsterTemplateVO walker{};
  BattleSetup setup;
  std::optional<Battle> battle;
};

}  // namespace game::battle
