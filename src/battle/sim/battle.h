#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "battle/sim/commands.h"
#include "battle/sim/events.h"
#include "battle/sim/setup.h"

namespace game {
struct BattleNormalSetVO;
}

namespace game::battle {

class BattleWorld;

// One battle against a wave. The same setup and the same commands at the same ticks give the same battle.
// Speed, slow motion and pause are a matter of how often Step is called.
class Battle {
 public:
  // Throws GameError where a row, a road or an area is missing.
  explicit Battle(BattleSetup setup);
  Battle(const Battle&) = delete;
  ~Battle();

  void Step();
  // Carries a command out at once, between two ticks. A refusal is also an event.
  Refusal Do(const Command& command);
  // What Do would say. Only trying tells whether a guard position has a route and a skill a target.
  Refusal Check(const Command& command) const;

  // A restart replaces the world, and with it every actor and handle.
  const BattleWorld& World() const { return *world_; }
  BattleWorld& World() { return *world_; }
  int32_t Ticks() const { return ticks_; }  // goes on across restarts
  bool IsOver() const;
  uint64_t Hash() const;  // of the state: two runs that differ have different ones

  // What has happened since the last ClearEvents, in order.
  std::span<const Event> Events() const { return events_; }
  void ClearEvents() { events_.clear(); }
  // Every command given, for a replay.
  std::span<const TimedCommand> Commands() const { return commands_; }

 private:
  Refusal CheckPostCommand(const Command& command) const;
  Refusal Execute(const Command& command);
  void Restart();

  BattleSetup setup_;
  std::unique_ptr<BattleNormalSetVO> wave_;
  std::vector<Event> events_;
  std::vector<TimedCommand> commands_;
  std::unique_ptr<BattleWorld> world_;
  int32_t ticks_ = 0;
};

}  // namespace game::battle
