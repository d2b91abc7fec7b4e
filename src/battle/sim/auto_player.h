#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "battle/sim/battle.h"

namespace game::battle {

// Plays a battle by its commands: sends the heroes in the order of their list to the posts that overlook the
// most road, levels them up, and casts each skill at the foremost monster near its hero.
class AutoPlayer {
 public:
  explicit AutoPlayer(Battle& battle);
  void Play();  // before each step

 private:
  bool Try(const Command& command);
  bool SendHeroes();
  void CastSkills();
  void BreakStandOff();

  Battle& battle_;
  std::vector<int32_t> best_posts_;
  size_t next_caster_ = 0;
  size_t monster_count_ = 0;
  int64_t unchanged_since_ = 0;  // the tick at which it last changed
};

// Lets an AutoPlayer play until the battle is over or has lasted `maxTicks`, which is half an hour if not
// stated. Returns whether it is over.
bool PlayOut(Battle& battle, int32_t maxTicks = 30 * 60 * 30);

// The report for people to read. The last line is "won", "lost" or "open", the ticks and the hash.
std::string Summary(const Battle& battle);

}  // namespace game::battle
