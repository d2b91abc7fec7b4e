#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "battle/sim/level.h"

namespace game::battle {

// The texture of the ground, and the part of the scene (x, z) that it covers.
struct BackgroundMark {
  std::string sprite;
  Rect area;
};

// Something that stands on the board, with its shadow printed there.
struct DecorationMark {
  std::string sprite;
  Vec3 position;
  float width = 0;
  // A part that turns about a point of the sprite, such as a mill's sails; in sprite units from its pivot.
  std::string turning;
  Vec2 axle;
};

// A ribbon that lies on the board along a road.
struct RoadMapMark {
  std::string texture;               // once for each block
  std::vector<Vec3> meshvertexList;  // a left and a right one at each end of a block
};

// A level file: the marks that the rules read, and those that are only seen.
struct LevelInfo {
  // Throws GameError.
  static LevelInfo Read(std::string_view json);

  Level rules;
  BackgroundMark background;
  std::vector<RoadMapMark> roadMapMarkList;
  std::vector<DecorationMark> decorationList;
};

// What the rows of models and decorations say.
struct InstanceMarkManager {
  // The picture of a decoration: its own, or that of the model with its id. Empty if there is none.
  static std::string GetDecorationAssetBundleName(int32_t id);
  // 1 for one that is tinted to look like another kind.
  static int32_t GetModelChangeByResourseId(int32_t id);
};

}  // namespace game::battle
