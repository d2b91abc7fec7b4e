/*
 * Lends the world's spare vectors to snapshots: construction takes the last one with its capacity,
 * and destruction empties it and hands it back for the next.
 */
#include "battle/sim/snapshot.h"

#include "battle/sim/world.h"

namespace game::battle {

Snapshot::Snapshot(BattleWorld& world) : world_(world) {
  if (world.spare_lists_.empty()) return;
  actors = std::move(world.spare_lists_.back());
  world.spare_lists_.pop_back();
}

Snapshot::Snapshot(BattleWorld& world, const ActorList& list) : Snapshot(world) {
  actors.assign(list.begin(), list.end());
}

Snapshot::~Snapshot() {
  if (actors.capacity() == 0) return;
  actors.clear();
  world_.spare_lists_.push_back(std::move(actors));
}

}  // namespace game::battle
