#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"

namespace game::battle {

enum class PortalType : int32_t { Invisible = 0, Jump = 1, Fly = 2 };
enum class EmPolygonAreaType : int32_t { enemyPath = 0, road = 1, moveable = 2, inaccessible = 3 };

// A stretch of a road that monsters cross unseen, in a leap or in flight.
struct LevelPortal {
  float startDistance = 0, endDistance = 0;  // along the path
  float transferTime = 0;                    // seconds; 0 is crossed at once
  PortalType portalType = PortalType::Invisible;
};

// A road of the monsters.
struct LevelPath {
  int32_t id = 0;
  std::vector<Vec3> roadPoints;  // in walking order, at least two
  float pathWidth = 0;           // the path's own area is generated from it
  std::optional<LevelPortal> portal;
};

// A part of the ground: the road, or where heroes may or may not walk.
struct LevelArea {
  EmPolygonAreaType areaType = EmPolygonAreaType::road;
  std::vector<Vec3> corners;  // the first is not repeated
};

// A place for one hero.
struct LevelPost {
  int32_t id = 0;  // negative: hidden
  Vec3 position;
  Vec3 point;  // where a melee hero stands guard
  int32_t recommendHeroType = 0;
};

// An end point, an interactive object or the NPC; `id` is its model or table row.
struct LevelMark {
  int32_t id = 0;
  Vec3 position;
  float yaw = 180;
  int32_t pathID = -1;  // of the NPC
};

// What the rules need of a battlefield, in scene units.
struct Level {
  std::vector<LevelPath> paths;
  std::vector<LevelArea> areas;
  std::vector<LevelPost> posts;
  std::vector<LevelMark> endPoints, interactives;
  std::optional<LevelMark> npc;
  std::vector<Vec3> boxMarks;      // where boxes to tap may appear
  std::vector<Vec3> triggerMarks;  // where the NPC's arrival calls the next wave
  Rect screen;                     // the ground (x, z) that counts as on screen, the same on every device
};

// Reads the JSON of a level file. Throws GameError.
Level ReadLevel(std::string_view json);

}  // namespace game::battle
