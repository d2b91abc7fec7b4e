#pragma once

#include <optional>
#include <vector>

#include "battle/sim/paths/pathfinding_center.h"
#include "engine/base/random.h"

namespace game::battle {

// The sector that one melee attacker holds around its target. Angles are degrees from +x towards +z.
struct PositioningData {
  uint32_t id = 0;  // given by the list; 0 means no slot
  Vec3 pos;
  float size = 0, dist = 0;                 // the attacker's radius, and his distance from the target
  float range = 0, halfRange = 0;           // the sector's width
  float polarPos = 0, left = 0, right = 0;  // its centre, its upper and its lower edge
};

// The slots taken around one actor, in ascending order of `left`.
class PositioningDataList {
 public:
  PositioningDataList() { dataList.reserve(4); }

  void Init() { dataList.clear(); }
  void Remove(const PositioningData& data);
  // Returns the slot with its id.
  PositioningData AddOrderly(PositioningData data);

  std::vector<PositioningData> dataList;

 private:
  uint32_t last_id_ = 0;
};

// Finds and records a slot at `actorDist` from the target for an attacker of radius `actorSize`.
std::optional<PositioningData> EnemyPositioning(const PathfindingCenter& center, Random& random,
                                                PositioningDataList& posingList, Vec3 heroPos, Vec3 actorPos,
                                                float actorSize, float actorDist);

}  // namespace game::battle
