#pragma once

#include <algorithm>

#include "battle/sim/actors/actor.h"
#include "battle/sim/world.h"

// Look-ups by the id of the actor's row, as dialogues name their speakers. The first on the field, or null.
namespace game::battle {

inline Ptr<const ActorAIBase> FirstWithRowId(const ActorList& list, int32_t id) {
  const auto found =
      std::ranges::find(list, id, [](const ActorAIBase* actor) { return actor->actorInfo.myId; });
  return found == list.end() ? nullptr : *found;
}

inline Ptr<const ActorAIBase> GetHeroById(const BattleWorld& world, int32_t id) {
  return FirstWithRowId(world.heroList, id);
}
inline Ptr<const ActorAIBase> GetEnemyById(const BattleWorld& world, int32_t id) {
  return FirstWithRowId(world.monsterList, id);
}

}  // namespace game::battle
