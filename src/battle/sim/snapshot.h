#pragma once

#include <vector>

#include "battle/sim/actors/actor.h"

namespace game::battle {

// A list of actors that is safe to walk while hits kill, summon and tempt. Its memory is borrowed from the
// world, so snapshots nest and allocate nothing in a steady fight.
class Snapshot {
 public:
  explicit Snapshot(BattleWorld& world);  // empty, to be filled
  Snapshot(BattleWorld& world, const ActorList& actors);
  Snapshot(const Snapshot&) = delete;
  ~Snapshot();

  auto begin() { return actors.begin(); }
  auto end() { return actors.end(); }

  std::vector<ActorRef> actors;

 private:
  BattleWorld& world_;
};

}  // namespace game::battle
