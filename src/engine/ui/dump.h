#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"
#include "engine/scene/node.h"

namespace game {

// One thing that a player sees, for tests and tools.
struct VisibleWidget {
  Ref<Node> node;
  std::string type;
  std::string text;  // of a label without markup, or the name of a sprite
  Rect rect;         // on the logical screen
};

// Lowest first, as they are drawn.
std::vector<VisibleWidget> VisibleWidgets();
// The same with the path of each node, one line each.
std::string DumpWidgets();

// The nodes with something visible at or below them whose path ends with `name`, topmost first. Steps of the
// path may be left out: "HeroPanel/back".
std::vector<Node*> ShownNodes(std::string_view name);
// Where on the logical screen a finger reaches the node, or the first of that name that it reaches at all.
std::optional<Vec2> PointToTap(const Node& node);
std::optional<Vec2> PointToTap(std::string_view name);
// What keeps it from the node: it is missing, switched off, off the screen or covered.
std::string WhyOutOfReach(std::string_view name);

}  // namespace game
