#pragma once

#include <string>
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

}  // namespace game
