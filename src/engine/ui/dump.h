#pragma once

#include <iosfwd>
#include <string>
#include <vector>

#include "engine/base/math.h"
#include "engine/scene/node.h"

namespace game {

// What a player sees, for tests and tools.
struct VisibleWidget {
  std::string name;  // path of the node
  std::string type;
  std::string text;  // of a label, or the name of a sprite
  Rect rect;         // on the logical screen
  Ref<Node> node;
};

// Lowest first, as they are drawn.
std::vector<VisibleWidget> VisibleWidgets();
// The same, one line each.
std::string DumpWidgets();

}  // namespace game
